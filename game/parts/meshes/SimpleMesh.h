#pragma once
#include <span>
#include <vector>

#include "engine/physics/Bounds.h"
#include "game/common/Game.h"

namespace game {

enum class Axis { X = 0, Y = 1, Z = 2 };
float Along(Vec3 point, Axis axis);

// A list of triangles that can be edited. Ring pieces are cut, stretched and joined with it before they become meshes.
// Moving vertices does not update the normals.
class SimpleMesh {
 public:
  std::vector<Vec3> vertices;
  std::vector<Vec3> normals;  // one for each vertex
  std::vector<int> triangles;

  SimpleMesh() = default;
  explicit SimpleMesh(const Mesh& source);

  SimpleMesh& ScaleVertices(float x, float y, float z);
  SimpleMesh& OffsetVertices(float x, float y, float z);
  SimpleMesh NewWithScaledVertices(float x, float y, float z) const { return SimpleMesh(*this).ScaleVertices(x, y, z); }
  SimpleMesh NewWithVertexOffset(Vec3 offset) const {
    return SimpleMesh(*this).OffsetVertices(offset.x, offset.y, offset.z);
  }

  // Each new triangle has its own vertices. Only Optimize merges them.
  SimpleMesh& AddTriangle(Vec3 p1, Vec3 p2, Vec3 p3);
  // Adds the quadrangle p1, p2, p3, p4, divided into `divX` parts from p1 to p2 and `divY` parts from p1 to p4.
  SimpleMesh& AddPlane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY);
  SimpleMesh& Append(const SimpleMesh& other);
  SimpleMesh& Append(std::span<const SimpleMesh> others);

  Bounds CalculateBounds() const;                            // size 0 if there are no vertices
  SimpleMesh GetSubMeshFromBounds(const Bounds& box) const;  // returns the triangles that are completely inside the box

  using Selector = float (*)(const std::vector<Vec3>& points, Axis axis);
  static float minSelector(const std::vector<Vec3>& points, Axis axis);
  static float maxSelector(const std::vector<Vec3>& points, Axis axis);
  using Comparison = int (*)(Vec3 a, Vec3 b);
  // Returns the vertices on the selected side, including repeated ones, sorted by `comparison`. Equal vertices keep
  // their order. Without a comparison, the vertices are not sorted.
  std::vector<Vec3> GetVerticesAlongAxis(Axis axis, Selector selector, Comparison comparison = nullptr) const;

  static SimpleMesh Plane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY);
  // Returns a strip between two outlines. Connects each left point with the right point that has the same coordinates
  // on the axes where `mask` is 1.
  static SimpleMesh Bridge(const std::vector<Vec3>& left, const std::vector<Vec3>& right, Vec3 mask, int divX,
                           int divY);

  SimpleMesh& Optimize();  // merges vertices at exactly the same position
  SimpleMesh& RecalculateNormals();
  void ApplyToMesh(Mesh& mesh) const;  // replaces all parts of `mesh`; the caller uploads it
};

}  // namespace game
