#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// A soft picture of a frame, a quarter of its size. Only this folder uses it.
class Blur {
 public:
  Blur();
  GLuint Take(const Target& frame);                    // stays as it is until the next call
  void AddBloom(const Target& frame, float strength);  // what is bright shines over its edges

 private:
  void TakeSmaller(const Target& frame, float step, float glow);
  void Soften(GLuint from, const gl::Program& sideways, float step);  // into the picture
  void Draw(const gl::Program& program, GLuint picture) const;

  gl::Program copy_, smaller_, soften_;
  Target picture_, other_;
};

}  // namespace engine
