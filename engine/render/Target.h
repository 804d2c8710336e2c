#pragma once
#include <GLES3/gl3.h>

namespace engine {

// A picture to draw into and to read from. Only this folder uses it.
class Target {
 public:
  Target() = default;
  Target(int width, int height);
  Target(int width, int height, int samples);  // for solid things, with depth; smooth when it has several for a pixel
  ~Target();
  Target(Target&& other) noexcept;
  Target& operator=(Target&& other) noexcept;

  int Width() const { return width_; }
  int Height() const { return height_; }
  void Draw() const;      // what follows goes here
  void DrawAnew() const;  // the same, and covers all that is there: cards with tiles need not load it
  // As large; a smooth one can only be read where it was copied, also into itself. It may be empty afterwards.
  void CopyInto(Target& to);
  GLuint Texture() const { return texture_; }
  GLuint Readable() const { return frame_; }

 private:
  int width_ = 0, height_ = 0;
  GLuint frame_ = 0, texture_ = 0;
  GLuint smoothFrame_ = 0, color_ = 0;  // only of a smooth one
  GLuint depth_ = 0;
  int samples_ = 1;
};

}  // namespace engine
