/*
 * Builds small meshes with hand-checked corners and compares the triangle indices, vertices and
 * normals that come out. Several tests chain the steps: triangles are added with their own
 * corners, Optimize merges equal ones, and RecalculateNormals then works on the shared vertices.
 */
#include <gtest/gtest.h>

#include "engine/render/Mesh.h"
#include "game/parts/meshes/SimpleMesh.h"

namespace game {

TEST(SimpleMesh, APlaneFacesTheSideWhereItsCornersRunClockwise) {
  const SimpleMesh plane = SimpleMesh::Plane({0, 0, 1}, {3, 0, 1}, {3, 0, 0}, {0, 0, 0}, 3, 2);
  // 3 by 2 cells, each with two triangles of three indices, make 36. Merged, the cells share a
  // grid of 4 by 3 corners.
  ASSERT_EQ(plane.triangles.size(), 3u * 2 * 2 * 3);
  for (const Vec3 normal : plane.normals) EXPECT_GT(normal.y, 0);
  EXPECT_EQ(SimpleMesh(plane).Optimize().vertices.size(), 4u * 3);
  EXPECT_TRUE(SimpleMesh::Plane({0, 0, 1}, {3, 0, 1}, {3, 0, 0}, {0, 0, 0}, 0, 2).triangles.empty());
}

TEST(SimpleMesh, OnlyVerticesAtExactlyTheSamePlaceAreMerged) {
  SimpleMesh mesh;
  mesh.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 0, 1}).AddTriangle({1, 0, 0}, {1, 0, 1}, {1e-7f, 0, 1});
  mesh.Optimize();
  // Only (1, 0, 0) occurs twice, so six corners become five; the one at x = 1e-7 stays apart from
  // (0, 0, 1).
  EXPECT_EQ(mesh.vertices.size(), 5u);
  EXPECT_EQ(mesh.triangles, (std::vector{0, 1, 2, 1, 3, 4}));
}

TEST(SimpleMesh, AppendCopiesUsedVerticesAlsoFromItself) {
  SimpleMesh mesh;
  mesh.vertices = {{9, 9, 9}, {0, 0, 0}, {0, 0, 1}, {1, 0, 0}};
  mesh.triangles = {1, 2, 3};
  mesh.RecalculateNormals();
  mesh.Append(mesh);
  // The unused vertex 0 is not copied, so the copies start at index 4 and not at 5.
  EXPECT_EQ(mesh.triangles, (std::vector{1, 2, 3, 4, 5, 6}));
  EXPECT_EQ(mesh.vertices.back(), (Vec3{1, 0, 0}));
  EXPECT_EQ(mesh.normals.back(), Vec3::Up);
}

TEST(SimpleMesh, LargerTrianglesWeighMoreInASharedNormal) {
  SimpleMesh mesh;
  mesh.AddTriangle({0, 0, 0}, {0, 0, 4}, {4, 0, 0});    // faces up
  mesh.AddTriangle({0, 0, 0}, {0, 1, 0}, {0, 0, 1});    // faces right
  mesh.AddTriangle({9, 9, 9}, {9, 9, 11}, {9, 9, 10});  // has no area
  mesh.Optimize().RecalculateNormals();
  // The cross products have lengths 16 (up) and 1 (right), so the shared normal is about (0.06,
  // 0.998, 0).
  EXPECT_GT(mesh.normals[0].y, 0.99f);
  EXPECT_GT(mesh.normals[0].x, 0.05f);
  EXPECT_EQ(mesh.normals.back(), Vec3());
}

TEST(SimpleMesh, HasTheTrianglesOfAllMaterialsOfItsSource) {
  Mesh& source = Mesh::Create("two materials");
  source.vertices.resize(4);
  source.parts = {{0, 1, 2}, {0, 2, 3}};
  EXPECT_EQ(SimpleMesh(source).triangles, (std::vector{0, 1, 2, 0, 2, 3}));
}

TEST(SimpleMesh, SortsASideWithAnInconsistentComparison) {
  const SimpleMesh plane = SimpleMesh::Plane({0, 0, 1}, {3, 0, 1}, {3, 0, 0}, {0, 0, 0}, 40, 1);
  const auto isBehind = [](Vec3 a, Vec3 b) { return a.z > b.z ? 1 : -1; };  // never calls two points equal
  const std::vector<Vec3> side = plane.GetVerticesAlongAxis(Axis::Y, SimpleMesh::minSelector, isBehind);
  // The plane is flat, so every vertex has the lowest y and belongs to the side.
  ASSERT_EQ(side.size(), plane.vertices.size());
  EXPECT_TRUE(std::ranges::is_sorted(side, {}, &Vec3::z));
}

TEST(SimpleMesh, ABridgeJoinsTwoOutlinesAcrossAnAxis) {
  const std::vector<Vec3> left = {{0, 1, 0}, {0, 1, 0}, {0, 1, 1}}, right = {{5, 1, 1}, {5, 1, 0}};
  const SimpleMesh strip = SimpleMesh::Bridge(left, right, {0, 1, 1}, 2, 1);
  ASSERT_EQ(strip.triangles.size(), 2u * 2 * 2 * 3)
      << "each pair of points needs a plane, even if two points are equal";
  const Vec3 size = strip.CalculateBounds().Size();
  EXPECT_EQ(size, (Vec3{5, 0, 1}));
}

}  // namespace game
