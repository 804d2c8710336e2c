#pragma once
#include <span>
#include <vector>

#include "base/Maths.h"

namespace game {

// A mesh that is still being made.
struct PlainMesh {
  std::vector<base::Vec3> vertices;
  std::vector<int> triangles;       // three numbers of vertices each
  std::vector<base::Vec3> normals;  // of the vertices; may be none

  base::Vec3 Center() const;   // of the box around it
  base::Vec3 Extents() const;  // half of that box
  void RecalculateNormals();
};

struct MeshUtils {
  // Only X and Y count.
  static bool IsPointInside(base::Vec3 point, std::span<const base::Vec3> polygon);
  static bool IsPointInsideSkipEdges(base::Vec3 point, std::span<const base::Vec3> polygon, bool skipEdges);
  // All of them; of three or more the first and the last one may be left out.
  static bool IsPointInsideSkipEdges(std::span<const base::Vec3> points, std::span<const base::Vec3> polygon,
                                     bool skipEdges);
  static float GetMeshArea(const PlainMesh& mesh) { return GetMeshArea(mesh.vertices, mesh.triangles); }
  static float GetMeshArea(std::span<const base::Vec3> vertices, std::span<const int> triangles);
  static float GetMeshArea(std::span<const base::Vec2> vertices, std::span<const int> triangles);
  static void ReverseNormals(PlainMesh& mesh);  // it is seen from the other side
};

}  // namespace game
