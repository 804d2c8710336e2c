#include "engine/render/Ground.h"

#include "engine/render/MeshBuffers.h"

namespace engine {

namespace {
constexpr int width = 1024, height = 2048;
}

bool Ground::Thing::operator==(const Thing& other) const {
  return mesh == other.mesh && part == other.part && place.origin == other.place.origin && place.x == other.place.x &&
         place.y == other.place.y && place.z == other.place.z;
}

std::array<float, 4> Ground::Area(const Things& things, base::Vec3 light) {
  if (things.empty()) return {};
  base::Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Thing& thing : things) {
    const auto ends = thing.mesh->Ends();
    for (const float x : {ends[0].x, ends[1].x}) {
      for (const float y : {ends[0].y, ends[1].y}) {
        for (const float z : {ends[0].z, ends[1].z}) {
          const base::Vec3 corner = thing.place * base::Vec3{x, y, z}, shadow = corner - light * (corner.y / light.y);
          low = {std::min(low.x, shadow.x), std::min(low.y, shadow.z)};
          high = {std::max(high.x, shadow.x), std::max(high.y, shadow.z)};
        }
      }
    }
  }
  const base::Vec2 edge = (high - low) * 0.01f;  // nothing touches it: it is what lies outside
  return {low.x - edge.x, low.y - edge.y, 0.98f / (high.x - low.x), 0.98f / (high.y - low.y)};
}

Ground::Ground()
    : throw_("ground.vert", "ground.frag", [](const gl::Program& program) { program.Bind("Frame", 0); }),
      soften_("screen.vert", "blur.frag") {}

void Ground::Paint(const Things& things) {
  if (things == known_) return;
  known_ = things;
  if (picture_.Width() == 0) picture_ = Target(width, height);
  picture_.Draw();
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendEquation(GL_MAX);  // the highest thing on each ray of the sun, and the nearest shore
  throw_.Use();
  const int axes = throw_.Place("axes"), origin = throw_.Place("origin");
  for (const Thing& thing : things) {
    const MeshBuffers& buffers = MeshBuffers::Of(*thing.mesh);
    const auto& [x, y, z, from] = thing.place;
    const float all[] = {x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z};
    glUniformMatrix3fv(axes, 1, GL_FALSE, all);
    glUniform3f(origin, from.x, from.y, from.z);
    buffers.Draw(thing.part, 1);
  }
  glBlendEquation(GL_FUNC_ADD);
  glDisable(GL_BLEND);
  const Target other(width, height);
  Soften(picture_, other, 0.6f / width, 0);
  Soften(other, picture_, 0, 0.6f / height);
}

void Ground::Forget() {
  known_.clear();
  picture_ = {};
}

void Ground::Soften(const Target& from, const Target& to, float x, float y) const {
  to.Draw();
  soften_.Use();
  glUniform2f(soften_.Place("reach"), x, y);
  glBindTexture(GL_TEXTURE_2D, from.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
}

}  // namespace engine
