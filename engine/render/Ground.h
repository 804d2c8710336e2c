#pragma once
#include <array>
#include <vector>

#include "engine/render/Gl.h"
#include "engine/render/Target.h"
#include "engine/scene/Transform.h"

namespace engine {
class Mesh;

// Draws all objects with the shader "Ground" into a texture, as seen from the sun: the islands of the map, for example.
// Other shaders read from it which places lie in shadow, and how near the shore is. The texture is drawn again only
// when such an object appears, vanishes or moves. Only this folder uses it.
class Ground {
 public:
  struct Thing {
    Mesh* mesh;
    int part;
    Matrix place;
    bool operator==(const Thing& other) const;
  };
  using Things = std::vector<Thing>;
  // Returns the area in which the shadows of `things` lie: its lowest X and Z, then 1 / its size along X and Z. `light`
  // points toward the sun.
  static std::array<float, 4> Area(const Things& things, base::Vec3 light);

  Ground();
  void Paint(const Things& things);
  void Forget();  // frees the texture; call it while there are no such objects
  GLuint Texture() const { return picture_.Texture(); }

 private:
  int TakeCorners(const Things& things);

  gl::Program throw_, soften_;
  Things known_;
  Target picture_;
  GLuint corners_ = 0, layout_ = 0;
};

}  // namespace engine
