#include "spare/world/MeshUtils.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace game {
using base::Vec2;
using base::Vec3;

namespace {
constexpr std::size_t Index(int place) { return static_cast<std::size_t>(place); }

std::pair<Vec3, Vec3> BoxAround(std::span<const Vec3> points) {
  if (points.empty()) return {};
  Vec3 from = points.front(), to = from;
  for (const Vec3 point : points) {
    from = {std::min(from.x, point.x), std::min(from.y, point.y), std::min(from.z, point.z)};
    to = {std::max(to.x, point.x), std::max(to.y, point.y), std::max(to.z, point.z)};
  }
  return {from, to};
}
}  // namespace

Vec3 PlainMesh::Center() const {
  const auto [from, to] = BoxAround(vertices);
  return (from + to) * 0.5f;
}
Vec3 PlainMesh::Extents() const {
  const auto [from, to] = BoxAround(vertices);
  return (to - from) * 0.5f;
}

void PlainMesh::RecalculateNormals() {
  normals.assign(vertices.size(), {});
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 first = vertices[Index(triangles[i])];
    const Vec3 normal =
        base::Cross(vertices[Index(triangles[i + 1])] - first, vertices[Index(triangles[i + 2])] - first);
    for (std::size_t corner = i; corner < i + 3; ++corner) {
      Vec3& sum = normals[Index(triangles[corner])];
      sum = sum + normal;
    }
  }
  for (Vec3& normal : normals) normal = normal.Normalized();
}

bool MeshUtils::IsPointInside(Vec3 point, std::span<const Vec3> polygon) {
  bool isInside = false;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Vec3 to = polygon[i], from = polygon[(i + polygon.size() - 1) % polygon.size()];
    const bool isBeside = (to.y <= point.y && point.y < from.y) || (from.y <= point.y && point.y < to.y);
    if (isBeside && point.x < to.x + (point.y - to.y) * (from.x - to.x) / (from.y - to.y)) isInside = !isInside;
  }
  return isInside;
}

bool MeshUtils::IsPointInsideSkipEdges(Vec3 point, std::span<const Vec3> polygon, bool skipEdges) {
  return IsPointInsideSkipEdges(std::span(&point, 1), polygon, skipEdges);
}
bool MeshUtils::IsPointInsideSkipEdges(std::span<const Vec3> points, std::span<const Vec3> polygon, bool skipEdges) {
  if (skipEdges && points.size() >= 3) points = points.subspan(1, points.size() - 2);
  return std::ranges::all_of(points, [polygon](Vec3 point) { return IsPointInside(point, polygon); });
}

float MeshUtils::GetMeshArea(std::span<const Vec3> vertices, std::span<const int> triangles) {
  float twice = 0;
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 first = vertices[Index(triangles[i])];
    twice += base::Cross(vertices[Index(triangles[i + 1])] - first, vertices[Index(triangles[i + 2])] - first).Length();
  }
  return twice / 2;
}
float MeshUtils::GetMeshArea(std::span<const Vec2> vertices, std::span<const int> triangles) {
  std::vector<Vec3> flat;
  for (const Vec2 vertex : vertices) flat.push_back({vertex.x, vertex.y, 0});
  return GetMeshArea(flat, triangles);
}

void MeshUtils::ReverseNormals(PlainMesh& mesh) {
  for (Vec3& normal : mesh.normals) normal = normal * -1;
  for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) std::swap(mesh.triangles[i], mesh.triangles[i + 1]);
}

}  // namespace game
