#include "game/parts/meshes/PlatformMesh.h"

#include <map>
#include <utility>

#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/parts/meshes/PlatformMeshGenerator.h"

namespace game {

// The cache and its meshes are never destroyed.
static std::map<const PlatformShape*, std::map<float, PlatformMesh::CachedMeshes>>& MeshCache() {
  static auto& cache = *new std::map<const PlatformShape*, std::map<float, PlatformMesh::CachedMeshes>>;
  return cache;
}

bool PlatformMesh::TryGetCachedMeshesForAngle(const PlatformShape& shape, float angle, CachedMeshes& meshes) {
  meshes = {};
  const auto ofShape = MeshCache().find(&shape);
  if (ofShape == MeshCache().end()) return false;
  const auto found = ofShape->second.find(angle);
  if (found == ofShape->second.end() || !found->second.visual || !found->second.collision) return false;
  meshes = found->second;
  return true;
}

bool PlatformMesh::TryGetCachedMeshForAngle(const PlatformShape& shape, float angle, Ref<Mesh>& mesh) {
  CachedMeshes meshes;
  const bool found = TryGetCachedMeshesForAngle(shape, angle, meshes);
  mesh = meshes.visual;
  return found;
}

void PlatformMesh::CacheShapeMeshes(const PlatformShape& shape, float angle, const CachedMeshes& meshes) {
  MeshCache()[&shape][angle] = meshes;
}

void PlatformMesh::Prepare(const PlatformShape& shape, float angle) {
  CachedMeshes meshes;
  if (TryGetCachedMeshesForAngle(shape, angle, meshes)) return;
  const PlatformMeshData data{.shape = &shape, .angle = angle};
  CacheShapeMeshes(shape, angle,
                   {PlatformMeshGenerator::Generate(data), PlatformMeshGenerator::GenerateCollision(data)});
}

void PlatformMesh::FollowShape() {
  const auto follow = [this]<class T>(Property<T>& property, T PlatformShape::* field, T otherwise) {
    property.baseValueGetter = [this, field, otherwise] { return shape ? shape->*field : otherwise; };
  };
  follow(baseMeshScale, &PlatformShape::baseMeshScale, 1.0f);
  follow(height, &PlatformShape::height, 1.0f);
  follow(depth, &PlatformShape::depth, 1.0f);
  follow(circleRadius, &PlatformShape::circleRadius, 1.0f);
  follow(divideHeight, &PlatformShape::divideHeight, 0.5f);
  follow(divideWidth, &PlatformShape::divideWidth, 0.5f);
  follow(divideDepth, &PlatformShape::divideDepth, 0.5f);
  follow(bend, &PlatformShape::bend, true);
}

void PlatformMesh::OnStart() {
  InitializeReferences();
  UpdateMesh();
}

bool PlatformMesh::HasOverrides() const {
  return baseMeshScale.overrideBaseValue || height.overrideBaseValue || depth.overrideBaseValue ||
         circleRadius.overrideBaseValue || divideHeight.overrideBaseValue || divideWidth.overrideBaseValue ||
         divideDepth.overrideBaseValue || bend.overrideBaseValue;
}

void PlatformMesh::InitializeReferences() {
  if (!meshFilter) meshFilter = Get<Renderer>();
  if (!meshCollider) meshCollider = Get<MeshCollider>();
  CachedMeshes shared;
  if (mesh || HasOverrides() || !shape || !TryGetCachedMeshesForAngle(*shape, angle, shared)) return;
  DestroyGeneratedMeshes();  // the collision mesh may still exist if only the visual mesh was destroyed
  mesh = shared.visual;
  collisionMesh = shared.collision;
  AssignMeshes();
}

void PlatformMesh::AssignMeshes() {
  if (meshFilter) meshFilter->SetMesh(mesh);
  if (meshCollider) meshCollider->SetMesh(collisionMesh);
}

void PlatformMesh::UpdateMesh() {
  if (!shape) return;
  if (!meshFilter || !meshCollider) InitializeReferences();
  if (!meshFilter) return;
  if (!HasOverrides()) {
    if (mesh) return;
    Prepare(*shape, angle);
    return InitializeReferences();  // finds the meshes that Prepare has created
  }
  DestroyGeneratedMeshes();
  if (!height.baseValueGetter) FollowShape();  // the component was not active yet
  const PlatformMeshData data = Describe();
  mesh = PlatformMeshGenerator::Generate(data);
  collisionMesh = PlatformMeshGenerator::GenerateCollision(data);
  hasOwnMeshes_ = true;
  AssignMeshes();
}

PlatformMeshData PlatformMesh::Describe() const {
  return {.shape = shape,
          .angle = angle,
          .baseMeshScale = baseMeshScale.Value(),
          .height = height.Value(),
          .depth = depth.Value(),
          .circleRadius = circleRadius.Value(),
          .divideHeight = divideHeight.Value(),
          .divideWidth = divideWidth.Value(),
          .divideDepth = divideDepth.Value(),
          .bend = bend.Value()};
}

void PlatformMesh::DestroyGeneratedMeshes() {
  const bool areOwn = std::exchange(hasOwnMeshes_, false);
  if (areOwn && mesh) mesh->Destroy();
  if (areOwn && collisionMesh) collisionMesh->Destroy();
  mesh = collisionMesh = nullptr;
}

}  // namespace game
