#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// Smooth edges without a graphics card: found in the finished picture, which was drawn without them, and blurred along
// their way. Only this folder uses it.
class Edges {
 public:
  Edges();
  void Smoothen(const Target& from, const Target& to);  // `to` has the same picture

 private:
  gl::Program find_, smoothen_;
  GLuint pixels_ = 0;  // reads a picture without what lies between its pixels, which takes half as long
  Target tiles_;       // a pixel for each: whether there is an edge in it
};

}  // namespace engine
