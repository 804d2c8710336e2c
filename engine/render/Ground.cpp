#include "engine/render/Ground.h"

#include <utility>

#include "engine/render/Mesh.h"

namespace engine {

static int Width() { return gl::IsSmallScreen() ? 512 : 1024; }
static int Height() { return 2 * Width(); }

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
  const base::Vec2 edge = (high - low) * 0.01f;  // an empty border, which stands for everything outside
  return {low.x - edge.x, low.y - edge.y, 0.98f / (high.x - low.x), 0.98f / (high.y - low.y)};
}

Ground::Ground()
    : throw_("ground.vert", "ground.frag", [](const gl::Program& program) { program.Bind("Frame", 0); }),
      soften_("screen.vert", "soften.frag") {}

void Ground::Paint(const Things& things) {
  if (things == known_) return;
  known_ = things;
  if (picture_.Width() != Width()) picture_ = Target(Width(), Height());
  picture_.Draw();
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendEquation(GL_MAX);  // keeps the highest object on each ray of the sun, and the nearest shore
  throw_.Use();
  const int corners = TakeCorners(things);
  glDrawArrays(GL_TRIANGLES, 0, corners);
  gl::Count(1, corners / 3);
  glBlendEquation(GL_FUNC_ADD);
  glDisable(GL_BLEND);

  Target soft(Width(), Height());
  soft.DrawAnew();
  soften_.Use();
  glBindTexture(GL_TEXTURE_2D, picture_.Texture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
  gl::Count(1, 1);
  picture_ = std::move(soft);
}

// Puts all objects into one buffer, so that they need one draw call.
int Ground::TakeCorners(const Things& things) {
  struct Corner {
    base::Vec3 place;
    float nearShore;
  };
  std::size_t count = 0;
  for (const Thing& thing : things) count += thing.mesh->parts[static_cast<std::size_t>(thing.part)].size();
  std::vector<Corner> corners;
  corners.reserve(count);
  for (const Thing& thing : things) {
    for (const int index : thing.mesh->parts[static_cast<std::size_t>(thing.part)]) {
      const Mesh::Vertex& vertex = thing.mesh->vertices[static_cast<std::size_t>(index)];
      corners.push_back({thing.place * vertex.position, vertex.uv.x});
    }
  }
  if (layout_ == 0) {
    glGenVertexArrays(1, &layout_);
    glGenBuffers(1, &corners_);
    glBindVertexArray(layout_);
    glBindBuffer(GL_ARRAY_BUFFER, corners_);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
  }
  glBindVertexArray(layout_);
  glBindBuffer(GL_ARRAY_BUFFER, corners_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Corner)), corners.data(), GL_STREAM_DRAW);
  return static_cast<int>(count);
}

void Ground::Forget() {
  known_.clear();
  picture_ = {};
}

}  // namespace engine
