#pragma once
#include <optional>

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

// Draws pictures with OpenGL: Begin, then Paint or PaintNothing, then the interface, then Finish. One painter for each
// OpenGL context. Only this folder uses it.
class Painter {
 public:
  Painter();
  ~Painter() { gl::LoadNoMore(); }
  Painter(const Painter&) = delete;

  // Begins a picture. Pass true for `isRead` if you will call Read or ShowKept: the picture is then drawn into a
  // texture, and Finish copies it into the window. Pictures with a glow, or narrower than the window, are drawn into
  // the texture, too. All other pictures are drawn directly into the window, since on phones that draw in tiles, each
  // copy of the screen costs as much as the whole interface.
  void Begin(bool isRead);
  enum class Quality { Best, Quick };  // `Quick` draws plainer edges if there is no graphics card
  // Draws the world. `hiddenFoot`: the lower part of the picture that the interface will cover, as a fraction of its
  // height.
  void Paint(const DrawList& list, const Effects& effects, const Frame& frame, const Sky::Look& sky, Quality quality,
             float hiddenFoot);
  void PaintNothing();  // call it in place of Paint if the interface will cover the whole world
  void Finish();        // shows the picture in the window

  // Draws only the objects of `list`, on a transparent background as large as the frame's screen.
  gl::Pixels Portray(const DrawList& list, const Frame& frame);
  // A texture with a blurred copy of what is drawn so far. It stays as it is until the next call.
  GLuint BlurFrame();
  // Keeps a copy of the latest finished picture. A picture in the window cannot be read back and is drawn once more:
  // `drawInterface` must then draw its interface again.
  void KeepPicture(void (*drawInterface)());
  void ShowKept(float alpha);  // draws that copy over the present picture
  void ForgetKept();           // frees the copy
  void Wait() const;           // blocks until the graphics card has drawn everything
  gl::Pixels Read() const;     // the latest picture, which must have begun with `isRead`

 private:
  // What the world of the latest picture consists of.
  struct Scenery {
    bool hasWorld = false, hasClouds = false;
    std::optional<float> glow;
  };
  const Target& Picture() const { return isInWindow_ ? window_ : target_; }
  void ShowWorld(const Target& on);
  void Lay(const Target& picture, float strength);  // over the current target
  void LoadPictures(const DrawList& list, const Effects& effects);
  void TellPattern(int skin, int layer);  // sets the layer of the skin's pattern
  void TakeRings(const RingShadows& rings);
  void TakeFrame(const DrawList& list, const Frame& frame);
  void DrawWorld(const DrawList& list, const Effects& effects, int width, int height, const Sky* sky, int from = 0);
  void DrawLayer(const DrawList& list, Shader::Layer layer);
  const gl::Program& ProgramOf(std::size_t shader);
  void DrawBatch(const DrawList::Batch& batch);
  void DrawEffects(const Effects& effects);
  void DrawFire();
  void TryFlames();

  const GLuint windowFrame_;  // the window's frame buffer
  Target window_;
  bool isInWindow_ = false;  // the latest picture is drawn into the window, not into `target_`
  Scenery scenery_;
  // In the order of Shader::All. `calm_` is used while there is no fever (see RunLight).
  std::vector<gl::Program> programs_, calm_;
  gl::Program copy_, ribbon_, sprite_, fire_;
  Album splats_, pictures_, patterns_, stickers_;
  Sky sky_;
  Edges edges_;
  Ground ground_;
  Blur bloom_, backdrop_;
  Target world_, kept_;
  Target target_;    // empty while pictures are drawn into the window
  Target portrait_;  // shared by all portraits that are larger than the world's target
  const bool isSoftware_ = gl::IsSoftware();
  bool isCalm_ = true;
  // Programs that have already drawn once, so that the first fever does not wait for the driver.
  std::vector<bool> tried_;
  bool triesNext_ = false;
  int pictureCount_ = 0;
  bool isSmooth_ = false;                       // whether the edges in the world's picture are already smooth
  GLuint frame_ = 0, objects_ = 0, skins_ = 0;  // buffers
  std::array<int, Skin::most> patternLayers_{};
  GLuint solid_ = 0;  // texture
  GLuint ribbonLayout_ = 0, ribbons_ = 0, spriteLayout_ = 0, sprites_ = 0, emptyLayout_ = 0;
  std::array<RingShadows::Row, RingShadows::MaxRings> knownRings_{};
};

}  // namespace engine
