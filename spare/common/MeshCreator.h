#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Creates meshes from lists of vertices and triangles. Each triangle has three indexes, clockwise as seen from its
// front.
class MeshCreator {
 public:
  // Returns a new object that shows the mesh. The mesh is destroyed together with the object.
  static GameObject& CreateMeshGivenVertices(const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  // Replaces the vertices and triangles of the mesh. Throws if a triangle uses a vertex that does not exist; the mesh
  // then stays unchanged.
  static void UpdateMesh(Mesh& mesh, const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  static Mesh& CloneMesh(const Mesh& mesh);  // the caller must destroy the copy

  // Returns a random point inside the polygon, with z = 0. Throws if the polygon has no area.
  static Vec3 GetRandomPointFromCollider(const std::vector<Vec2>& polygon);
};

}  // namespace game
