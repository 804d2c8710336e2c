#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/Property.h"

namespace engine {
class MeshCollider;
}

namespace game {
struct PlatformMeshData;
struct PlatformShape;

// An arc segment of a ring. When it starts, it gives its renderer and its collider the meshes for its shape and angle.
// Segments with the same shape and angle share their meshes.
class PlatformMesh : public Component {
 public:
  // Destroys the segment's own meshes together with its object, even if the object was never active. If only the
  // component is destroyed, the meshes stay.
  ~PlatformMesh() override {
    if (!meshFilter) DestroyGeneratedMeshes();
  }

  const PlatformShape* shape = nullptr;  // lives as long as the game
  float angle = 90;                      // width in degrees

  // Overrides of the shape for this segment only. A segment with overrides has its own meshes.
  FloatProperty baseMeshScale = 1, height = 3, depth = 2, circleRadius = 5;
  FloatProperty divideHeight = 0.2f, divideWidth = 0.2f, divideDepth = 0.2f;
  BoolProperty bend = true;

  Ref<Renderer> meshFilter;  // if null, the renderer on the same object
  Ref<MeshCollider> meshCollider;
  Ref<Mesh> mesh, collisionMesh;

  void InitializeReferences();
  // Creates the meshes for the shape, angle and overrides. Without overrides, it keeps existing meshes: to replace them
  // after changing `angle`, call DestroyGeneratedMeshes first.
  void UpdateMesh();
  void AssignMeshes();            // gives the meshes to the renderer and the collider
  void DestroyGeneratedMeshes();  // destroys only this segment's own meshes, not shared meshes
  bool HasOverrides() const;

  // The shared meshes for exactly this angle.
  struct CachedMeshes {
    Ref<Mesh> visual, collision;
  };
  static bool TryGetCachedMeshesForAngle(const PlatformShape& shape, float angle, CachedMeshes& meshes);
  static void CacheShapeMeshes(const PlatformShape& shape, float angle, const CachedMeshes& meshes);
  static void Prepare(const PlatformShape& shape, float angle);  // creates the shared meshes if they do not exist yet

  // ---- for callers outside this game ----
  // Returns only the visual mesh.
  static bool TryGetCachedMeshForAngle(const PlatformShape& shape, float angle, Ref<Mesh>& mesh);

 protected:
  void OnEnabled() override { FollowShape(); }
  void OnStart() override;

 private:
  void FollowShape();  // makes all values without an override read `shape`
  PlatformMeshData Describe() const;

  bool hasOwnMeshes_ = false;
};

}  // namespace game
