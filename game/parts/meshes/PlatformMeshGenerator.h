#pragma once
#include <optional>

#include "game/parts/meshes/PlatformShape.h"
#include "game/parts/meshes/SimpleMesh.h"

namespace game {

// Describes a segment to generate: a shape, an angle, and overrides of the shape.
struct PlatformMeshData {
  const PlatformShape* shape = nullptr;
  float angle = 0;
  std::optional<float> baseMeshScale = {}, height = {}, depth = {}, circleRadius = {};
  std::optional<float> divideHeight = {}, divideWidth = {}, divideDepth = {};
  std::optional<bool> bend = {}, flattenNormals = {};

  float BaseMeshScale() const { return baseMeshScale.value_or(shape->baseMeshScale); }
  float Height() const { return height.value_or(shape->height); }
  float Depth() const { return depth.value_or(shape->depth); }
  float CircleRadius() const { return circleRadius.value_or(shape->circleRadius); }
  float DivideHeight() const { return divideHeight.value_or(shape->divideHeight); }
  float DivideWidth() const { return divideWidth.value_or(shape->divideWidth); }
  float DivideDepth() const { return divideDepth.value_or(shape->divideDepth); }
  bool Bend() const { return bend.value_or(shape->bend); }
  bool FlattenNormals() const { return flattenNormals.value_or(shape->flattenNormals); }
  float Width() const;  // the length of the arc

  bool operator==(const PlatformMeshData&) const = default;
};

// Generates the meshes of ring segments: an arc around the Y axis, from +X toward -Z. The caller owns the meshes.
class PlatformMeshGenerator {
 public:
  // Returns an empty mesh and logs an error if the shape's source mesh is missing or does not have the eight corners
  // that PlatformShape::baseMeshv2 describes.
  static Mesh& Generate(const PlatformMeshData& data);
  // Calls GenerateFlatCollision or one of the next three functions, depending on the shape.
  static Mesh& GenerateCollision(const PlatformMeshData& data);
  static Mesh& GenerateFlatCollision(const PlatformMeshData& data);
  static Mesh& GenerateClosedBoxCollision(const PlatformMeshData& data);
  static Mesh& GenerateCurvedCollision(const PlatformMeshData& data);
  static Mesh& GenerateClosedCurvedCollision(const PlatformMeshData& data);
  static Mesh& CreateCollisionMesh(const PlatformMeshData& data, const std::vector<Vec3>& vertices,
                                   std::vector<int> triangles);

  // Adds texture coordinates, and makes the top and the sides separate parts of the mesh.
  static void ApplySurfaceUvsAndSubmeshes(Mesh& mesh, const PlatformMeshData& data);
  static void ProjectOnCircle(SimpleMesh& subMesh, float length, float angle, float circleRadius);

  static void AddTriangle(std::vector<int>& triangles, int a, int b, int c);
  static void AddQuad(std::vector<Vec3>& vertices, std::vector<int>& triangles, Vec3 a, Vec3 b, Vec3 c, Vec3 d);
  // Compare the angles between the axis and the directions `a` and `b`. Return -1 if the angle of `a` is smaller, 0 if
  // both are equal, otherwise 1.
  static int AngleCompare(Vec3 a, Vec3 b, Vec3 axis);
  static int AngleCompareUp(Vec3 a, Vec3 b);
  static int AngleCompareDown(Vec3 a, Vec3 b);
  static int AngleCompareForward(Vec3 a, Vec3 b);
  static int AngleCompareBack(Vec3 a, Vec3 b);
};

}  // namespace game
