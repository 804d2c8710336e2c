#pragma once
#include <span>
#include <vector>

#include "engine/physics/Bounds.h"
#include "game/Game.h"

namespace game {

enum class Axis { X = 0, Y = 1, Z = 2 };
float Along(Vec3 point, Axis axis);

// Triangles in editable form. Ring pieces are cut, stretched and joined with it before they become meshes. Moving
// vertices does not update the normals.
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

  // Each new triangle has its own vertices; only Optimize merges them.
  SimpleMesh& AddTriangle(Vec3 p1, Vec3 p2, Vec3 p3);
  SimpleMesh& AddPlane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY);  // divX parts from p1 to p2
  SimpleMesh& Append(const SimpleMesh& other);
  SimpleMesh& Append(std::span<const SimpleMesh> others);

  Bounds CalculateBounds() const;                            // of size 0 if it is empty
  SimpleMesh GetSubMeshFromBounds(const Bounds& box) const;  // the triangles that lie completely inside

  using Selector = float (*)(const std::vector<Vec3>& points, Axis axis);
  static float minSelector(const std::vector<Vec3>& points, Axis axis);
  static float maxSelector(const std::vector<Vec3>& points, Axis axis);
  using Comparison = int (*)(Vec3 a, Vec3 b);
  // The vertices of the selected side, with all repetitions. Equal vertices keep their order, as do all without a
  // comparison.
  std::vector<Vec3> GetVerticesAlongAxis(Axis axis, Selector selector, Comparison comparison = nullptr) const;

  static SimpleMesh Plane(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4, int divX, int divY);
  // A strip from the left outline to those points of the right one that equal it where the mask is 1.
  static SimpleMesh Bridge(const std::vector<Vec3>& left, const std::vector<Vec3>& right, Vec3 mask, int divX,
                           int divY);

  SimpleMesh& Optimize();  // merges vertices at exactly the same place
  SimpleMesh& RecalculateNormals();
  void ApplyToMesh(Mesh& mesh) const;  // as its only part; the caller uploads the mesh
};

}  // namespace game
