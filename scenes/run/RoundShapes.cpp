#include "scenes/run/RoundShapes.h"

#include <numbers>

#include "engine/render/Mesh.h"

namespace scenes {
using namespace game;

SimpleMesh Turned(std::span<const Vec2> outline, int sides) {
  const auto at = [&](std::size_t row, int side) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side % sides) / static_cast<float>(sides);
    return Vec3{outline[row].x * std::cos(angle), outline[row].x * std::sin(angle), outline[row].y};
  };
  SimpleMesh body;
  const auto add = [&](Vec3 a, Vec3 b, Vec3 c) {
    if (a != b && b != c && c != a) body.AddTriangle(a, b, c);
  };
  for (std::size_t row = 0; row + 1 < outline.size(); ++row) {
    for (int side = 0; side < sides; ++side) {
      add(at(row, side), at(row + 1, side + 1), at(row + 1, side));
      add(at(row, side), at(row, side + 1), at(row + 1, side + 1));
    }
  }
  return body;
}

SimpleMesh Knob(const std::vector<Vec2>& outline, int sides) {
  SimpleMesh knob = Turned(outline, sides);
  for (Vec3& vertex : knob.vertices) vertex = {vertex.x, vertex.z, -vertex.y};
  return knob.Optimize().RecalculateNormals();
}

Mesh& MakeMesh(const char* name, const SimpleMesh& body) {
  Mesh& mesh = Mesh::Create(name);
  body.ApplyToMesh(mesh);
  mesh.Upload();
  return mesh;
}

}  // namespace scenes
