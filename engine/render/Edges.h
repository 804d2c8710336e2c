#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// Smooths edges on devices without a graphics card: finds them in the finished picture and blurs along them. Only this
// folder uses it.
class Edges {
 public:
  Edges();
  void Smoothen(const Target& from, const Target& to);  // `to` already has the picture of `from`

 private:
  gl::Program find_, smoothen_;
  GLuint pixels_ = 0;  // a sampler without filtering, which takes half as long
  Target tiles_;       // one pixel for each tile: whether the tile has an edge
};

}  // namespace engine
