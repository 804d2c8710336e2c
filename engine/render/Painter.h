#pragma once
#include "engine/render/Album.h"
#include "engine/render/Blur.h"
#include "engine/render/DrawList.h"
#include "engine/render/Edges.h"
#include "engine/render/Effects.h"
#include "engine/render/Frame.h"
#include "engine/render/Gl.h"
#include "engine/render/Ground.h"
#include "engine/render/Skins.h"
#include "engine/render/Sky.h"
#include "engine/render/Target.h"

namespace engine {

// Draws a frame's lists with OpenGL. One for each window. Only this folder uses it.
class Painter {
 public:
  Painter();
  ~Painter() { gl::LoadNoMore(); }
  Painter(const Painter&) = delete;

  enum class Quality { Best, Quick };  // quick: with plainer edges when there is no graphics card
  // `hiddenFoot`: the part of the height, from below, where something will cover the world.
  void Paint(const DrawList& list, const Effects& effects, const Frame& frame, const Sky::Look& sky, Quality quality,
             float hiddenFoot);
  void PaintNothing();                                           // in place of that
  gl::Pixels Portray(const DrawList& list, const Frame& frame);  // alone, as large as the frame's screen
  GLuint BlurFrame();                                            // what is there so far
  void KeepPicture();                                            // what the last Finish has shown
  void ShowKept(float alpha);                                    // over everything
  void ForgetKept();                                             // nobody needs it any more
  void Finish();                                                 // after the interface: into the window
  void Wait() const;                                             // until everything is drawn
  gl::Pixels Read() const;                                       // what Finish has shown

 private:
  void LoadPictures(const DrawList& list, const Effects& effects);
  void TellPattern(int skin, int layer);  // where it is among the patterns
  void TakeRings(const RingShadows& rings);
  void TakeFrame(const DrawList& list, const Frame& frame);
  void DrawWorld(const DrawList& list, const Effects& effects, int width, int height, const Sky* sky, int from = 0);
  void DrawLayer(const DrawList& list, Shader::Layer layer);
  const gl::Program& ProgramOf(std::size_t shader);
  void DrawBatch(const DrawList::Batch& batch);
  void DrawEffects(const Effects& effects);
  void DrawFire();
  void TryFlames();

  const GLuint window_;                       // its frame buffer
  std::vector<gl::Program> programs_, calm_;  // in the order of Shader::All; calm: while there is no fever
  gl::Program copy_, ribbon_, sprite_, fire_;
  Album splats_, pictures_, patterns_, stickers_;
  Sky sky_;
  Edges edges_;
  Ground ground_;
  Blur bloom_, backdrop_;
  Target world_, target_, kept_;
  Target portrait_;  // for all those of a frame that the world has no room for
  const bool isSoftware_ = gl::IsSoftware();
  bool isCalm_ = true;
  std::vector<bool> tried_;  // of the programs, before a fever needs them
  bool triesNext_ = false;
  int pictureCount_ = 0;
  bool isSmooth_ = false;                       // the world
  GLuint frame_ = 0, objects_ = 0, skins_ = 0;  // buffers
  std::array<int, Skin::most> patternLayers_{};
  GLuint solid_ = 0;  // texture
  GLuint ribbonLayout_ = 0, ribbons_ = 0, spriteLayout_ = 0, sprites_ = 0, emptyLayout_ = 0;
  std::array<RingShadows::Row, RingShadows::MaxRings> knownRings_{};
};

}  // namespace engine
