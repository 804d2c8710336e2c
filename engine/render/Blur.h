#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// Makes a blurred copy of a frame, a quarter as wide and as high. Only this folder uses it.
class Blur {
 public:
  Blur();
  GLuint Take(const Target& frame);                    // the texture is valid until the next call of Take or AddBloom
  void AddBloom(const Target& frame, float strength);  // lets bright areas glow beyond their edges

 private:
  void Begin(const Target& frame);
  // `x` and `y`: distance between two samples, in pixels of `to`.
  void Soften(GLuint from, const Target& to, const gl::Program& program, float x, float y) const;
  void Draw(const gl::Program& program, GLuint picture) const;

  gl::Program copy_, smaller_, soften_, backdrop_;
  Target picture_, other_;
};

}  // namespace engine
