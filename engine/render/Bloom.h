#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// Makes what is bright shine over its edges. Only this folder uses it.
class Bloom {
 public:
  Bloom();
  void Add(const Target& frame, float strength);

 private:
  void Draw(const gl::Program& program, GLuint picture) const;

  gl::Program bright_, blur_, show_;
  Target first_, second_;  // a quarter of the frame's size
};

}  // namespace engine
