#include <numbers>

#include "engine/render/Mesh.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"

namespace scenes {
using base::Vec3;

namespace {
// The farther of two points in this direction: the foot of the object, or the end of its shadow.
Vec3 Edge(float angle, float radius, Vec3 end) {
  const Vec3 way{std::cos(angle), 0, std::sin(angle)};
  return (Dot(way, end) > 0 ? end : Vec3()) + way * radius;
}

engine::Mesh& Make(float radius, float height) {
  constexpr int corners = 28;
  constexpr float soft = 0.12f, above = 0.03f;
  const Vec3 end{0.746f * height, 0, 0};
  engine::Mesh& mesh = engine::Mesh::Create("shadow");
  mesh.parts.resize(1);
  const auto add = [&](Vec3 at, float dark) {
    mesh.vertices.push_back({at + Vec3{0, above, 0}, Vec3::Up, {}, {1, 1, 1, dark}});
  };
  add(end * 0.5f, 1);
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / corners;
    add(Edge(angle, radius - soft, end), 1);
    add(Edge(angle, radius + soft, end), 0);
    const int inner = 1 + 2 * i, next = 1 + 2 * ((i + 1) % corners);
    mesh.parts[0].insert(mesh.parts[0].end(), {0, next, inner, inner, next, inner + 1, inner + 1, next, next + 1});
  }
  mesh.Upload();
  return mesh;
}
}  // namespace

engine::Mesh& ShadowMesh(float radius, float height) {
  static std::map<std::pair<float, float>, engine::Mesh*>& made = *new std::map<std::pair<float, float>, engine::Mesh*>;
  engine::Mesh*& mesh = made[{radius, height}];
  if (!mesh) mesh = &Make(radius, height);
  return *mesh;
}

}  // namespace scenes
