#pragma once
#include <vector>

#include "game/common/Game.h"
#include "spare/world/MeshUtils.h"

namespace game {

// Creates a smooth flat shape of a country from a mesh that shows it as a block, with Y up. Uses only the base, which
// lies below a given height.
class CountrySmoother {
 public:
  using Loop = std::vector<Vec3>;  // a coastline

  // ---- the base ----
  Ref<GameObject> heightReferenceObject;  // its Y is the height; null: uses `heightReferenceFloat`
  float heightReferenceFloat = 0;
  float errorAdjustment = 0;        // added to the height
  float defaultCircleArea = 17000;  // each mainland is scaled to this area
  float countryArea = 1;            // area of the latest mainland before it was scaled

  // ---- all steps ----
  // `steps`: degree of the curve. Points closer than `vertexDistance` are merged.
  PlainMesh GetMesh(const PlainMesh& mesh, Vec2 rectSize, int steps, float vertexDistance);  // all lands
  PlainMesh GetMainlandMesh(const PlainMesh& mesh, int steps, float vertexDistance);
  std::vector<Loop> GetPoints(const PlainMesh& mesh, Vec2 rectSize, int steps, float vertexDistance);
  Loop GetMainlandPoints(const PlainMesh& mesh, int steps, float vertexDistance);

  // ---- single steps ----
  PlainMesh FlattenMesh(const PlainMesh& mesh) const;
  static std::vector<PlainMesh> GetLands(const PlainMesh& mesh);
  // The triangles connected with `startFace` by edges at which the surface bends by at most `angle` degrees.
  static std::vector<int> SelectIsland(const PlainMesh& mesh, int startFace, float angle);
  static PlainMesh GetBiggestLand(const PlainMesh& mesh);  // empty if there is no land
  std::vector<Loop> GetEdgeVerticesWithIslands(const PlainMesh& mesh, float vertexDistance, Vec2 rectSize) const;
  Loop GetEdgeVertices(const PlainMesh& mesh, float vertexDistance);
  static Loop Resample(const Loop& controlPoints, int degree);  // along a closed curve

  // ---- an open curve of degree `n` along the mainland's coast ----
  // Call GetMainlandPoints, CacheControlPoints and CreateNodeVector before DeBoor.
  int n = 2;
  void CacheControlPoints() { cachedControlPoints_ = controlPoints_; }
  void CreateNodeVector();
  // Returns the point of the curve at `u`, which lies between `i` and `i + 1`. Pass `n` as `r`. Throws
  // std::out_of_range if `i` is beyond the curve's ends.
  Vec3 DeBoor(int r, int i, float u) const;

 private:
  Loop controlPoints_, cachedControlPoints_;
  std::vector<float> nodes_;
};

}  // namespace game
