#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Meshes out of plain lists: triangles are three vertices each, clockwise as seen from the front.
class MeshCreator {
 public:
  // A new object that shows them. Its mesh lasts as long as it does.
  static GameObject& CreateMeshGivenVertices(const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  // In place of all that was in it. Refuses triangles of vertices that are not there, and leaves the mesh as it is.
  static void UpdateMesh(Mesh& mesh, const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  static Mesh& CloneMesh(const Mesh& mesh);  // the caller destroys it

  // Anywhere inside the outline, with z 0. Refuses one without an area.
  static Vec3 GetRandomPointFromCollider(const std::vector<Vec2>& polygon);
};

}  // namespace game
