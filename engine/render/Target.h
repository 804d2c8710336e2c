#pragma once
#include <GLES3/gl3.h>

namespace engine {

// A picture on the graphics card to draw into: either a texture, which can be read afterwards, or the window itself.
// Only this folder uses it.
class Target {
 public:
  Target() = default;
  Target(int width, int height);
  // With depth, for solid objects. Smooths edges if `samples` is above 1 and the card has enough memory.
  Target(int width, int height, int samples);
  // The window of the current OpenGL context. It has no texture.
  static Target OfWindow(GLuint frameBuffer, int width, int height);
  ~Target();
  Target(Target&& other) noexcept;
  Target& operator=(Target&& other) noexcept;

  int Width() const { return width_; }
  int Height() const { return height_; }
  void Draw() const;  // directs all drawing here and keeps the present content
  // The same, if the next drawing covers everything: phones that draw in tiles then do not load the old content.
  void DrawAnew() const;
  // Ends drawing into a target with depth, and discards the depth. Call it before Texture(), Readable() or CopyInto().
  void Finish() const;
  void CopyInto(const Target& other) const;  // `other` must have the same size
  GLuint Texture() const { return texture_; }
  GLuint Readable() const { return frame_; }  // for glReadPixels

 private:
  bool TakeSamplesInTiles(int samples);
  bool TakeSamplesInMemory(int samples);
  void AddDepth();
  void Forget(GLenum target, bool withColors) const;

  int width_ = 0, height_ = 0;
  GLuint frame_ = 0, texture_ = 0;
  GLuint smoothFrame_ = 0, color_ = 0;  // only with smooth edges; `color_` only if the card cannot smooth within tiles
  GLuint depth_ = 0;
};

}  // namespace engine
