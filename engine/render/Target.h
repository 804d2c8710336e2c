#pragma once
#include <GLES3/gl3.h>

namespace engine {

// A picture on the graphics card to draw into: a texture, which can be read afterwards, or the window itself. Only this
// folder uses it.
class Target {
 public:
  Target() = default;
  Target(int width, int height);
  // With depth, for solid things, and smooth edges when `samples` is above 1. A card that has no memory for smooth
  // edges gives rough ones.
  Target(int width, int height, int samples);
  // The window of the current OpenGL context. It has no texture.
  static Target OfWindow(GLuint frameBuffer, int width, int height);
  ~Target();
  Target(Target&& other) noexcept;
  Target& operator=(Target&& other) noexcept;

  int Width() const { return width_; }
  int Height() const { return height_; }
  void Draw() const;  // all drawing goes here from now on, over what is there
  // The same, when the next drawing covers the whole picture. Phones that draw in tiles need not load the old one.
  void DrawAnew() const;
  // Ends drawing with depth: until then Texture() and Readable() do not have the picture. The depth is lost.
  void Finish() const;
  void CopyInto(const Target& other) const;  // of the same size; `this` is finished
  GLuint Texture() const { return texture_; }
  GLuint Readable() const { return frame_; }  // for glReadPixels

 private:
  bool TakeSamplesInTiles(int samples);
  bool TakeSamplesInMemory(int samples);
  void AddDepth();
  void Forget(GLenum target, bool withColors) const;

  int width_ = 0, height_ = 0;
  GLuint frame_ = 0, texture_ = 0;
  GLuint smoothFrame_ = 0, color_ = 0;  // only with smooth edges; colour only where the card cannot smooth in its tiles
  GLuint depth_ = 0;
};

}  // namespace engine
