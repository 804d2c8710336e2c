#include "spare/world/ExtrudeSprite.h"

#include <algorithm>

#include "game/world/map/Triangulator.h"

namespace game {

PlainMesh ExtrudeSprite::CreateMesh(std::span<const Vec2> polygon, float frontDistance, float backDistance) {
  PlainMesh mesh;
  for (const float depth : {std::min(frontDistance, 0.0f), std::max(backDistance, 0.0f)}) {
    for (const Vec2 point : polygon) mesh.vertices.push_back({point.x, point.y, depth});
  }
  const Triangulator triangulator(polygon);
  const std::vector<int> cap = triangulator.Triangulate();
  const int count = static_cast<int>(polygon.size());
  mesh.triangles = cap;
  for (std::size_t i = 0; i + 2 < cap.size(); i += 3) {
    mesh.triangles.insert(mesh.triangles.end(), {cap[i + 2] + count, cap[i + 1] + count, cap[i] + count});
  }
  const bool isClockwise = triangulator.Area() < 0;  // otherwise the sides would face inwards
  for (int i = 0; i < count; ++i) {
    const int next = (i + 1) % count, from = isClockwise ? next : i, to = isClockwise ? i : next;
    mesh.triangles.insert(mesh.triangles.end(), {from, to, count + from, to, count + to, count + from});
  }
  mesh.RecalculateNormals();
  return mesh;
}

}  // namespace game
