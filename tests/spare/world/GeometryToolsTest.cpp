// From the mesh of a country to its smooth shape.
#include <gtest/gtest.h>

#include <algorithm>

#include "game/world/map/Triangulator.h"
#include "spare/world/CountrySmoother.h"
#include "spare/world/EdgeHelpers.h"
#include "spare/world/ExtrudeSprite.h"
#include "spare/world/MeshUtils.h"
#include "spare/world/TriangulationJob.h"

namespace game {
namespace {

// Adds a square block with this corner and a higher lid.
void AddBlock(PlainMesh& mesh, float x, float z, float width) {
  for (const float height : {0.0f, 5.0f}) {
    const int first = static_cast<int>(mesh.vertices.size());
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
      mesh.vertices.push_back({x + corner.x * width, height, z + corner.y * width});
    }
    for (const int corner : {0, 1, 2, 0, 2, 3}) mesh.triangles.push_back(first + corner);
  }
}

TEST(EdgeHelpers, SortsTheBoundaryOfAMesh) {
  const std::vector<int> square = {0, 1, 2, 0, 2, 3};
  const auto boundary = EdgeHelpers::SortEdges(EdgeHelpers::FindBoundary(EdgeHelpers::GetEdges(square)));
  ASSERT_EQ(boundary.size(), 4u);
  for (std::size_t i = 0; i < 4; ++i) EXPECT_EQ(boundary[i].v2, boundary[(i + 1) % 4].v1);
}

TEST(ExtrudeSprite, ClosesAShapeOnAllSides) {
  std::vector<Vec2> shape = {{0, 0}, {4, 0}, {4, 3}, {3, 3}, {3, 1}, {0, 1}};
  for (int way = 0; way < 2; ++way) {
    const PlainMesh mesh = ExtrudeSprite::CreateMesh(shape, -0.5f, 1);
    EXPECT_EQ(mesh.vertices.size(), 12u);
    EXPECT_TRUE(EdgeHelpers::FindBoundary(EdgeHelpers::GetEdges(mesh.triangles)).empty());
    EXPECT_FLOAT_EQ(mesh.Extents().z, 0.75f);
    EXPECT_NEAR(MeshUtils::GetMeshArea(mesh), 2 * 6 + 14 * 1.5, 1e-3);  // both ends and the sides
    std::ranges::reverse(shape);
  }
}

TEST(CountrySmoother, RoundsAndFitsEachLand) {
  PlainMesh mesh;
  AddBlock(mesh, 0, 0, 10);
  AddBlock(mesh, 16, 0, 4);
  CountrySmoother smoother;
  smoother.heightReferenceFloat = 1;
  EXPECT_EQ(CountrySmoother::GetLands(smoother.FlattenMesh(mesh)).size(), 2u);
  const PlainMesh all = smoother.GetMesh(mesh, {200, 200}, 2, 0.1f);
  EXPECT_LE(all.Extents().x, 100);
  EXPECT_GT(all.Extents().x, 80);
  const float square = 100 * 100 + 40 * 40, rounded = MeshUtils::GetMeshArea(all);
  EXPECT_GT(rounded, square * 0.7f);
  EXPECT_LT(rounded, square);
  for (const auto& loop : smoother.GetPoints(mesh, {200, 200}, 2, 50)) {  // the smaller land is reduced to one point
    EXPECT_EQ(loop.size(), 667u);
  }

  const PlainMesh mainland = smoother.GetMainlandMesh(mesh, 2, 0.1f);  // has the same size for every country
  EXPECT_EQ(mainland.vertices.size(), 667u);
  EXPECT_GT(MeshUtils::GetMeshArea(mainland), 17000 * 0.7f);
  EXPECT_LT(MeshUtils::GetMeshArea(mainland), 17000);
  EXPECT_TRUE(smoother.GetMainlandMesh({}, 2, 0.1f).triangles.empty());
}

TEST(CountrySmoother, AnOpenCurveLeadsFromTheFirstPointToTheLast) {
  PlainMesh mesh;
  AddBlock(mesh, 0, 0, 10);
  CountrySmoother smoother;
  smoother.heightReferenceFloat = 1;
  smoother.GetMainlandPoints(mesh, 2, 0.1f);
  smoother.CacheControlPoints();
  smoother.CreateNodeVector();
  const CountrySmoother::Loop coast = smoother.GetEdgeVertices(mesh, 0.1f);
  ASSERT_EQ(coast.size(), 4u);
  EXPECT_EQ(smoother.DeBoor(2, 0, 0), coast.front());
  EXPECT_EQ(smoother.DeBoor(2, 0, 1), (coast[1] + coast[2]) * 0.5f);
  EXPECT_EQ(smoother.DeBoor(2, 1, 2), coast.back());
  EXPECT_THROW(smoother.DeBoor(2, 4, 2), std::out_of_range);
}

TEST(CountrySmoother, LandsThatTouchOnlyAtACornerAreSeparate) {
  PlainMesh mesh;
  AddBlock(mesh, 0, 0, 10);
  AddBlock(mesh, 10, 10, 10);
  AddBlock(mesh, 20, 10, 10);  // shares an edge with the second block
  CountrySmoother smoother;
  smoother.heightReferenceFloat = 1;
  const PlainMesh base = smoother.FlattenMesh(mesh);
  EXPECT_EQ(CountrySmoother::GetLands(base).size(), 2u);
  EXPECT_EQ(CountrySmoother::SelectIsland(base, 2, 0).size(), 4u);
  EXPECT_TRUE(CountrySmoother::SelectIsland(base, 6, 0).empty());
}

TEST(CountrySmoother, ATriangleWithoutAreaSplitsNoLand) {
  PlainMesh mesh;  // two triangles, separated by one without area
  mesh.vertices = {{0, 0, 0}, {2, 0, 0}, {4, 0, 0}, {2, 0, 3}, {2, 0, -3}};
  mesh.triangles = {0, 3, 2, 0, 2, 1, 0, 1, 4};
  EXPECT_EQ(CountrySmoother::GetLands(mesh).size(), 1u);
}

TEST(TriangulationJob, EndsWithinFourFrames) {
  const std::vector<Vec2> square = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
  TriangulationJob job;
  EXPECT_FALSE(job.UpdateJobStatus(true));
  job.TriangulateWithJob(square);
  int frames = 1;
  while (!job.UpdateJobStatus(false)) ++frames;
  EXPECT_LE(frames, 4);
  EXPECT_EQ(job.indexes, Triangulator(square).Triangulate());
  EXPECT_FALSE(job.UpdateJobStatus(false));
}

TEST(MeshUtils, FindsPointsInsideAPolygon) {
  const std::vector<Vec3> polygon = {{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {2, 1, 0}, {0, 4, 0}};
  EXPECT_TRUE(MeshUtils::IsPointInside({1, 1, 9}, polygon));
  EXPECT_FALSE(MeshUtils::IsPointInside({2, 3, 0}, polygon));  // in the polygon's bay
  const std::vector<Vec3> way = {{9, 9, 0}, {1, 1, 0}, {9, 9, 0}};
  EXPECT_TRUE(MeshUtils::IsPointInsideSkipEdges(way, polygon, true));
  EXPECT_FALSE(MeshUtils::IsPointInsideSkipEdges(way, polygon, false));
  EXPECT_FALSE(MeshUtils::IsPointInsideSkipEdges(std::span(way).first(2), polygon, true));
}

}  // namespace
}  // namespace game
