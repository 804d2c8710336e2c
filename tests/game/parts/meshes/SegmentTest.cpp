#include <gtest/gtest.h>

#include <map>

#include "base/Errors.h"
#include "base/Log.h"
#include "engine/Loop.h"
#include "engine/physics/Bounds.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/parts/meshes/PlatformMesh.h"
#include "game/parts/meshes/PlatformMeshGenerator.h"

namespace game {
namespace {

// Creates a box with 2 x 2 faces on each side. This is the simplest possible source mesh.
Mesh& UnitBox() {
  SimpleMesh box;
  const auto side = [&](Vec3 across, Vec3 up) {
    const Vec3 out = Cross(up, across);
    const auto at = [&](float a, float b) { return (out + across * a + up * b) * 0.5f; };
    box.AddPlane(at(-1, 1), at(1, 1), at(1, -1), at(-1, -1), 2, 2);
  };
  for (const float sign : {-1.0f, 1.0f}) {
    side({sign, 0, 0}, {0, 1, 0});
    side({0, 0, sign}, {0, 1, 0});
    side({1, 0, 0}, {0, 0, sign});
  }
  Mesh& mesh = Mesh::Create("box");
  box.ApplyToMesh(mesh);
  return mesh;
}

PlatformShape Shape() {
  PlatformShape shape;
  shape.name = "test";
  shape.baseMeshv2 = UnitBox();
  shape.height = 3;
  shape.depth = 8;
  shape.circleRadius = 9;
  shape.divideWidth = shape.divideHeight = shape.divideDepth = 1.5f;
  return shape;
}

// The enclosed volume, and whether each edge has exactly one neighbour. If so, the mesh is closed. The volume is
// positive if the faces point outward.
struct Hull {
  double volume = 0;
  bool isClosed = true;
};
Hull Measure(const Mesh& mesh) {
  Hull hull;
  std::map<std::pair<int, int>, int> edges;
  for (const std::vector<int>& part : mesh.parts) {
    for (std::size_t i = 0; i < part.size(); i += 3) {
      const auto at = [&](std::size_t corner) {
        return mesh.vertices[static_cast<std::size_t>(part[i + corner % 3])].position;
      };
      hull.volume += Dot(at(0), Cross(at(1), at(2))) / 6;
      for (std::size_t corner = 0; corner < 3; ++corner) ++edges[{part[i + corner], part[i + (corner + 1) % 3]}];
    }
  }
  for (const auto& [edge, count] : edges) {
    const auto back = edges.find({edge.second, edge.first});
    if (count != 1 || back == edges.end() || back->second != 1) hull.isClosed = false;
  }
  return hull;
}

Bounds BoundsOf(const Mesh& mesh) {
  Bounds bounds;
  for (const Mesh::Vertex& vertex : mesh.vertices) bounds.Add(vertex.position);
  return bounds;
}

}  // namespace

TEST(Segment, IsAClosedBodyOfItsSize) {
  const PlatformShape shape = Shape();
  for (const float angle : {4.0f, 15.0f, 90.0f, 200.0f}) {
    const Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = angle});
    const Hull hull = Measure(mesh);
    EXPECT_TRUE(hull.isClosed) << angle;
    const double whole = 3 * 3.14159 * (13 * 13 - 5 * 5) * angle / 360;
    EXPECT_NEAR(hull.volume, whole, whole * 0.02) << angle;
  }
  const Bounds bounds = BoundsOf(PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90}));
  EXPECT_NEAR(bounds.high.x, 13, 0.01);  // from +X ...
  EXPECT_NEAR(bounds.low.z, -13, 0.01);  // ... toward -Z
  EXPECT_NEAR(bounds.low.x, 0, 0.01);
  EXPECT_NEAR(bounds.high.y, 1.5, 0.0001);
}

TEST(Segment, WithoutBendIsAStraightBox) {
  const PlatformShape shape = Shape();
  for (const float foot : {-0.5f, 0.0f}) {  // lowest point of the source mesh, whose origin may be at its bottom
    for (Mesh::Vertex& vertex : shape.baseMeshv2->vertices) vertex.position.y += foot + 0.5f;
    const Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 60, .bend = false});
    const Bounds bounds = BoundsOf(mesh);
    EXPECT_NEAR(bounds.Size().x, 9 * 3.14159 / 3, 0.001);
    EXPECT_NEAR(bounds.low.y, -1.5, 0.001) << foot;
    EXPECT_NEAR(bounds.high.y, 1.5, 0.001) << foot;
    EXPECT_NEAR(bounds.Size().z, 8, 0.001);
    EXPECT_TRUE(Measure(mesh).isClosed) << foot;
  }
}

TEST(Segment, LeavesAGapOfConstantWidth) {
  PlatformShape shape = Shape();
  shape.gap = 0.5f;
  const Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90});
  Bounds inner, outer;
  for (const Mesh::Vertex& vertex : mesh.vertices) {
    const float radius = std::hypot(vertex.position.x, vertex.position.z);
    if (radius < 5.1f) inner.Add(vertex.position);
    if (radius > 12.9f) outer.Add(vertex.position);
  }
  EXPECT_NEAR(inner.high.z, -0.25, 0.01);
  EXPECT_NEAR(outer.high.z, -0.25, 0.01);
  EXPECT_NEAR(inner.low.x, 0.25, 0.01);
  EXPECT_NEAR(outer.low.x, 0.25, 0.01);

  for (const float angle : {3.0f, 5.0f, 6.0f}) {  // so short that the two ends meet in the middle
    EXPECT_TRUE(Measure(PlatformMeshGenerator::Generate({.shape = &shape, .angle = angle})).isClosed) << angle;
  }

  shape.circleRadius = shape.depth / 2;  // the segment reaches the axis
  const double whole = 3 * 3.14159 * 8 * 8 / 4;
  EXPECT_NEAR(Measure(PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90})).volume, whole, whole * 0.1);
}

TEST(Segment, AFlatSourceMeshGivesAnEmptyMesh) {
  PlatformShape shape = Shape();
  SimpleMesh flat;
  flat.AddPlane({0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {0, 0, 0}, 1, 1);
  flat.ApplyToMesh(*shape.baseMeshv2);
  const LogCapture log;
  EXPECT_TRUE(PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90}).vertices.empty());
  EXPECT_TRUE(log.Has("shape test"));
}

TEST(Segment, MismatchedCornersOfTheSourceMeshAreLogged) {
  const PlatformShape shape = Shape();
  std::vector<Mesh::Vertex>& all = shape.baseMeshv2->vertices;
  for (std::size_t i = 0; i < all.size(); i += 3) {  // moves the middle of an edge for one of the two halves only
    const bool isRight = all[i].position.x + all[i + 1].position.x + all[i + 2].position.x > 0;
    for (std::size_t corner = i; corner < i + 3; ++corner) {
      if (isRight && all[corner].position == Vec3(0, 0.5f, 0.5f)) all[corner].position.y = 0.45f;
    }
  }
  const LogCapture log;
  EXPECT_FALSE(PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90}).vertices.empty());
  EXPECT_TRUE(log.Has("shape test"));
}

TEST(Segment, SurfaceCoordinatesRunAroundAndOutward) {
  PlatformShape shape = Shape();
  shape.generateSurfaceUvSubmeshes = true;
  Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90});
  ASSERT_EQ(mesh.parts.size(), 2u);
  const std::size_t sides = mesh.parts[1].size();
  PlatformMeshGenerator::ApplySurfaceUvsAndSubmeshes(mesh, {.shape = &shape, .angle = 90});
  EXPECT_EQ(mesh.parts[1].size(), sides) << "a mesh that already has surface coordinates must not lose its sides";
  for (const int top : mesh.parts[0]) {
    const Mesh::Vertex& vertex = mesh.vertices[static_cast<std::size_t>(top)];
    EXPECT_NEAR(vertex.position.y, 1.5, 0.001);
    EXPECT_NEAR(vertex.uv.y, (std::hypot(vertex.position.x, vertex.position.z) - 5) / 8, 0.001);
  }
}

TEST(Segment, IsDrawnTogetherOnlyWithPiecesOfTheSameForm) {
  PlatformShape shape = Shape();
  shape.gap = 0.3f;
  const PlatformShape other = shape;  // has the same size, but may have another source mesh
  Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90});
  const Mesh& shorter = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 45});
  EXPECT_TRUE(mesh.arc.HasFormOf(shorter.arc));
  EXPECT_FALSE(mesh.arc.HasFormOf(PlatformMeshGenerator::Generate({.shape = &other, .angle = 45}).arc));
  const Mesh& coarse = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90, .divideWidth = 100});
  EXPECT_FALSE(coarse.arc.HasFormOf(shorter.arc)) << "a coarser mesh needs a draw call of its own";
  PlatformMeshGenerator::ApplySurfaceUvsAndSubmeshes(mesh, {.shape = &shape, .angle = 90});
  EXPECT_FALSE(mesh.arc.HasFormOf(shorter.arc)) << "a mesh with surface coordinates needs a draw call of its own";
  Mesh& changed = PlatformMeshGenerator::Generate({.shape = &shape, .angle = 90});
  SimpleMesh(changed).ScaleVertices(1, 2, 1).ApplyToMesh(changed);
  EXPECT_FALSE(changed.arc.HasFormOf(shorter.arc)) << "a changed mesh needs a draw call of its own";
}

TEST(Segment, NoTriangleSpansTheWholeCircleOfTheTexture) {
  PlatformShape shape = Shape();
  shape.generateSurfaceUvSubmeshes = true;
  for (const float angle : {90.0f, 360.0f}) {
    const Mesh& mesh = PlatformMeshGenerator::Generate({.shape = &shape, .angle = angle});
    float widest = 0;
    for (std::size_t i = 0; i < mesh.parts[0].size(); i += 3) {
      const auto round = [&](std::size_t corner) {
        return mesh.vertices[static_cast<std::size_t>(mesh.parts[0][i + corner])].uv.x;
      };
      const auto [least, most] = std::minmax({round(0), round(1), round(2)});
      widest = std::max(widest, most - least);
    }
    EXPECT_LT(widest, 0.1f) << angle;
  }
}

TEST(Segment, CollisionMeshesHaveTheExpectedTriangles) {
  struct Case {
    bool closed, bend;
    float angle;
    std::size_t triangles;
    bool isClosed;
  };
  const Case cases[] = {
      {false, true, 90, 2 * 6, false},
      {false, false, 90, 2, false},
      {true, false, 90, 12, false},
      {true, true, 90, 8 * 6 + 4, true},
      {true, true, 359.98f, 8 * 24 + 4, true},
      {true, true, 359.99f, 8 * 24, false},
  };
  for (const Case& one : cases) {
    PlatformShape shape = Shape();
    shape.closedCollision = one.closed;
    const Mesh& mesh =
        PlatformMeshGenerator::GenerateCollision({.shape = &shape, .angle = one.angle, .bend = one.bend});
    EXPECT_EQ(mesh.parts[0].size(), one.triangles * 3);
    EXPECT_EQ(Measure(mesh).isClosed, one.isClosed) << one.triangles;
    const Vec3 a = mesh.vertices[static_cast<std::size_t>(mesh.parts[0][0])].position;
    const Vec3 b = mesh.vertices[static_cast<std::size_t>(mesh.parts[0][1])].position;
    const Vec3 c = mesh.vertices[static_cast<std::size_t>(mesh.parts[0][2])].position;
    EXPECT_GT(Cross(b - a, c - a).y, 0) << "the triangles of the top must face up";
  }
}

TEST(Segment, DecorationsStandInCentredRows) {
  PlatformShape shape = Shape();
  PlatformShapeDetailInfo detail;
  SimpleMesh chip;
  chip.AddTriangle({0, 0, 0}, {0, 0, 0.1f}, {0.1f, 0, 0});
  Mesh& chipMesh = Mesh::Create("chip");
  chip.ApplyToMesh(chipMesh);
  detail.baseMesh = chipMesh;
  const auto added = [&](float angle, float depthPadding) {
    const auto triangles = [&] {
      return PlatformMeshGenerator::Generate({.shape = &shape, .angle = angle}).parts[0].size() / 3;
    };
    shape.details.clear();
    const std::size_t without = triangles();
    detail.depthPadding = depthPadding;
    detail.depthSpacing = 2;
    shape.details = {detail};
    return triangles() - without;
  };
  EXPECT_EQ(added(70, 1), 4u * 4);  // 60 degrees in steps of 15; 6 units in steps of 2
  EXPECT_EQ(added(6, 1), 4u);       // no room for the padding: still one column
  EXPECT_EQ(added(70, 4.1f), 0u);
  detail.side = static_cast<MeshDetailSide>(7);
  const LogCapture log;
  EXPECT_EQ(added(70, 1), 0u);
  EXPECT_TRUE(log.Has("side 7"));
}

TEST(Segment, GeneratingWithoutAShapeThrows) {
  Mesh& mesh = UnitBox();
  using Generator = PlatformMeshGenerator;
  for (const auto make : {Generator::Generate, Generator::GenerateCollision, Generator::GenerateFlatCollision,
                          Generator::GenerateClosedBoxCollision, Generator::GenerateCurvedCollision,
                          Generator::GenerateClosedCurvedCollision}) {
    EXPECT_THROW(make({.angle = 30}), base::ArgumentNullError);
  }
  EXPECT_THROW(Generator::ApplySurfaceUvsAndSubmeshes(mesh, {.angle = 30}), base::ArgumentNullError);
  EXPECT_EQ(mesh.parts.size(), 1u);
}

TEST(Segment, MeshesAreSharedByExactAngle) {
  const PlatformShape shape = Shape();
  PlatformMesh::CachedMeshes first, second;
  EXPECT_FALSE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30, first));
  PlatformMesh::Prepare(shape, 30);
  ASSERT_TRUE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30, first));
  EXPECT_FALSE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30.0001f, second));
  first.visual->Destroy();
  EXPECT_FALSE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30, second));
  PlatformMesh::Prepare(shape, 30);
  EXPECT_TRUE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30, second));
}

TEST(Segment, AnOverrideGivesAnOwnMeshEvenBeforeWakingUp) {
  const PlatformShape shape = Shape();
  GameObject& object = Scenes::Active().AddObject("Segment");
  object.SetActive(false);
  MeshCollider& surface = object.Add<MeshCollider>();
  PlatformMesh& segment = object.Add<PlatformMesh>();
  segment.meshFilter = object.AddChild("Look").Add<Renderer>();
  segment.shape = &shape;
  segment.height.valueOverride = 5;
  segment.height.overrideBaseValue = true;
  segment.UpdateMesh();
  const Bounds bounds = BoundsOf(*segment.mesh);
  EXPECT_FLOAT_EQ(bounds.Size().y, 5);
  EXPECT_NEAR(bounds.high.x, 13, 0.01) << "the mesh must have the radius of its shape";
  EXPECT_NEAR(surface.WorldBounds().high.y, 2.5, 0.01) << "the collider must have the height of the mesh";
  const Ref<Mesh> own = segment.mesh;
  object.Destroy();
  Loop::RunFrame(0.02);
  EXPECT_FALSE(own) << "a mesh that no other segment uses must be deleted";
}

TEST(Segment, MeshesSurviveTheComponentThatMadeThem) {
  const PlatformShape shape = Shape();
  GameObject& object = Scenes::Active().AddObject("Segment");
  object.Add<Renderer>();
  PlatformMesh& segment = object.Add<PlatformMesh>();
  segment.shape = &shape;
  segment.height.overrideBaseValue = true;
  segment.UpdateMesh();
  const Ref<Mesh> seen = segment.mesh, touched = segment.collisionMesh;
  segment.Destroy();
  Loop::RunFrame(0.02);
  EXPECT_TRUE(seen);
  EXPECT_TRUE(touched);
  object.Destroy();
}

TEST(Segment, DestroyingASegmentKeepsSharedMeshes) {
  const PlatformShape shape = Shape();
  GameObject& ring = Scenes::Active().AddObject("Ring");
  const auto addSegment = [&]() -> PlatformMesh& {
    GameObject& object = ring.AddChild("Segment");
    object.Add<Renderer>();
    PlatformMesh& segment = object.Add<PlatformMesh>();
    segment.shape = &shape;
    segment.angle = 30;
    segment.UpdateMesh();
    return segment;
  };
  PlatformMesh &one = addSegment(), &other = addSegment();
  ASSERT_TRUE(one.mesh);
  EXPECT_EQ(one.mesh, other.mesh);

  other.angle = 60;
  other.height.valueOverride = 5;
  other.height.overrideBaseValue = true;
  other.UpdateMesh();
  EXPECT_TRUE(one.mesh) << "the shared mesh must stay, since another segment uses it";
  EXPECT_FLOAT_EQ(BoundsOf(*other.mesh).Size().y, 5);

  const Ref<Mesh> own = other.mesh, ownSurface = other.collisionMesh;
  other.height.overrideBaseValue = false;
  PlatformMesh& third = addSegment();
  third.height.overrideBaseValue = true;
  third.UpdateMesh();
  third.height.overrideBaseValue = false;
  third.mesh->Destroy();  // other code has destroyed the mesh
  third.UpdateMesh();
  EXPECT_EQ(third.mesh, one.mesh) << "the segment must use the shared mesh again";
  ring.Destroy();
  Loop::RunFrame(0.02);
  EXPECT_FALSE(own || ownSurface);
  PlatformMesh::CachedMeshes shared;
  EXPECT_TRUE(PlatformMesh::TryGetCachedMeshesForAngle(shape, 30, shared));
}

}  // namespace game
