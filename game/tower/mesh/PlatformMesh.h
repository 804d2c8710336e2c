#pragma once
#include "game/Game.h"
#include "game/kits/Property.h"

namespace engine {
class MeshCollider;
}

namespace game {
struct PlatformMeshData;
struct PlatformShape;

// An arc segment of a ring. Gives its renderer and its collider the meshes of its shape and angle when it starts, or
// when UpdateMesh is called earlier. Segments of the same shape and angle share their meshes.
class PlatformMesh : public Component {
 public:
  // Destroys its own meshes together with its object, even if it was never awake. If only the component is destroyed,
  // they stay.
  ~PlatformMesh() override {
    if (!meshFilter) DestroyGeneratedMeshes();
  }

  const PlatformShape* shape = nullptr;  // lives as long as the game
  float angle = 90;                      // its width in degrees

  // Overrides of the shape for this segment alone. It then has its own meshes.
  FloatProperty baseMeshScale = 1, height = 3, depth = 2, circleRadius = 5;
  FloatProperty divideHeight = 0.2f, divideWidth = 0.2f, divideDepth = 0.2f;
  BoolProperty bend = true;

  Ref<Renderer> meshFilter;  // if null, the one on its own object
  Ref<MeshCollider> meshCollider;
  Ref<Mesh> mesh, collisionMesh;

  void InitializeReferences();
  void UpdateMesh();
  void AssignMeshes();            // to the renderer and the collider
  void DestroyGeneratedMeshes();  // destroys only this segment's own meshes, not shared ones
  bool HasOverrides() const;

  // The shared meshes, of exactly that angle.
  struct CachedMeshes {
    Ref<Mesh> visual, collision;
  };
  static bool TryGetCachedMeshesForAngle(const PlatformShape& shape, float angle, CachedMeshes& meshes);
  static void CacheShapeMeshes(const PlatformShape& shape, float angle, const CachedMeshes& meshes);
  static void Prepare(const PlatformShape& shape, float angle);  // creates and shares them if necessary

  // ---- for callers outside this game ----
  static bool TryGetCachedMeshForAngle(const PlatformShape& shape, float angle, Ref<Mesh>& mesh);  // the visual one

 protected:
  void OnEnabled() override { FollowShape(); }
  void OnStart() override;

 private:
  void FollowShape();  // updates all values that are not overridden
  PlatformMeshData Describe() const;

  bool hasOwnMeshes_ = false;
};

}  // namespace game
