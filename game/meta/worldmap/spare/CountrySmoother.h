#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/worldmap/spare/MeshUtils.h"

namespace game {

// Makes a smooth flat shape of a country out of any mesh that shows it as a block, Y up. Of that, the base counts: what
// lies below a height.
class CountrySmoother {
 public:
  using Loop = std::vector<Vec3>;  // a coast

  // ---- what is the base ----
  Ref<GameObject> heightReferenceObject;  // its height; none: the number
  float heightReferenceFloat = 0;
  float errorAdjustment = 0;        // added to that
  float defaultCircleArea = 17000;  // of every mainland
  float countryArea = 1;            // that the latest one had

  // ---- the whole way ----
  // `steps` is the degree of the curve; points nearer to each other than `vertexDistance` are one.
  PlainMesh GetMesh(const PlainMesh& mesh, Vec2 rectSize, int steps, float vertexDistance);  // all lands, so large
  PlainMesh GetMainlandMesh(const PlainMesh& mesh, int steps, float vertexDistance);
  std::vector<Loop> GetPoints(const PlainMesh& mesh, Vec2 rectSize, int steps, float vertexDistance);
  Loop GetMainlandPoints(const PlainMesh& mesh, int steps, float vertexDistance);

  // ---- its steps ----
  PlainMesh FlattenMesh(const PlainMesh& mesh) const;
  static std::vector<PlainMesh> GetLands(const PlainMesh& mesh);
  // The triangles that can be reached from this one over common edges where the surface bends by no more than `angle`
  // degrees.
  static std::vector<int> SelectIsland(const PlainMesh& mesh, int startFace, float angle);
  static PlainMesh GetBiggestLand(const PlainMesh& mesh);  // empty without any
  std::vector<Loop> GetEdgeVerticesWithIslands(const PlainMesh& mesh, float vertexDistance, Vec2 rectSize) const;
  Loop GetEdgeVertices(const PlainMesh& mesh, float vertexDistance);
  static Loop Resample(const Loop& controlPoints, int degree);  // along a closed curve

  // ---- a point on an open curve through the mainland, of degree `n` ----
  int n = 2;
  void CacheControlPoints() { cachedControlPoints_ = controlPoints_; }
  void CreateNodeVector();
  Vec3 DeBoor(int r, int i, float u) const;  // throws std::out_of_range beyond its ends

 private:
  Loop controlPoints_, cachedControlPoints_;
  std::vector<float> nodes_;
};

}  // namespace game
