#pragma once
#include <span>
#include <vector>

#include "base/Maths.h"

namespace game {

// A mesh under construction.
struct PlainMesh {
  std::vector<base::Vec3> vertices;
  std::vector<int> triangles;       // three vertex indices each
  std::vector<base::Vec3> normals;  // one for each vertex, or empty

  base::Vec3 Center() const;   // of the bounding box
  base::Vec3 Extents() const;  // half of the bounding box
  void RecalculateNormals();
};

struct MeshUtils {
  // Uses only X and Y.
  static bool IsPointInside(base::Vec3 point, std::span<const base::Vec3> polygon);
  // Ignores `skipEdges`.
  static bool IsPointInsideSkipEdges(base::Vec3 point, std::span<const base::Vec3> polygon, bool skipEdges);
  // True if all points are inside. `skipEdges`: does not test the first and the last of three or more points.
  static bool IsPointInsideSkipEdges(std::span<const base::Vec3> points, std::span<const base::Vec3> polygon,
                                     bool skipEdges);
  static float GetMeshArea(const PlainMesh& mesh) { return GetMeshArea(mesh.vertices, mesh.triangles); }
  static float GetMeshArea(std::span<const base::Vec3> vertices, std::span<const int> triangles);
  static float GetMeshArea(std::span<const base::Vec2> vertices, std::span<const int> triangles);
  static void ReverseNormals(PlainMesh& mesh);  // turns the visible side
};

}  // namespace game
