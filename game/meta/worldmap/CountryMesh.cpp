/*
 * Builds meshes from rings of points. Each land appends its own vertices and indices to the same
 * mesh, the face to part 0 and the sides to part 1, and the upload comes once after the last land.
 */
#include "game/meta/worldmap/CountryMesh.h"

#include "engine/render/Mesh.h"
#include "game/meta/worldmap/Triangulator.h"

namespace game {

namespace {
void AddFace(Mesh& mesh, std::span<const Vec2> land) {
  const int first = static_cast<int>(mesh.vertices.size());
  for (const Vec2 point : land) {
    mesh.vertices.push_back({.position = {point.x, point.y, 0}, .normal = {0, 0, -1}, .uv = {}, .color = {1, 1, 1, 1}});
  }
  // The triangulator counts corners from 0 within its land. After a land of 10 points, corner 0 of
  // the next one is vertex 10.
  for (const int corner : Triangulator(land).Triangulate()) mesh.parts[0].push_back(first + corner);
}

void AddSides(Mesh& mesh, std::span<const Vec2> land, float depth) {
  const bool isClockwise = Triangulator(land).Area() < 0;
  for (std::size_t i = 0; i < land.size(); ++i) {
    Vec2 from = land[i], to = land[(i + 1) % land.size()];
    if (isClockwise) std::swap(from, to);
    // Points outwards only when the ring runs counterclockwise, hence the swap above. The edge
    // from (0, 0) to (1, 0) of a square above it gives (0, -1).
    const Vec3 normal = Vec3{to.y - from.y, from.x - to.x, 0}.Normalized();
    const int first = static_cast<int>(mesh.vertices.size());
    // Every edge gets four vertices of its own, because neighbouring sides and the face have other
    // normals.
    for (const Vec3 corner : {Vec3{from.x, from.y, 0}, {to.x, to.y, 0}, {to.x, to.y, depth}, {from.x, from.y, depth}}) {
      mesh.vertices.push_back({.position = corner, .normal = normal, .uv = {}, .color = {1, 1, 1, 1}});
    }
    for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.parts[1].push_back(first + corner);
  }
}
}  // namespace

Mesh& CountryMesh::Flat(std::string name, Lands lands) {
  Mesh& mesh = Mesh::Create(std::move(name));
  mesh.parts.resize(1);
  for (const std::vector<Vec2>& land : lands) AddFace(mesh, land);
  mesh.Upload();
  return mesh;
}

Mesh& CountryMesh::Raised(std::string name, Lands lands, float depth) {
  Mesh& mesh = Mesh::Create(std::move(name));
  mesh.parts.resize(2);
  for (const std::vector<Vec2>& land : lands) {
    AddFace(mesh, land);
    AddSides(mesh, land, depth);
  }
  mesh.Upload();
  return mesh;
}

}  // namespace game
