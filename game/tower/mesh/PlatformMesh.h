#pragma once
#include "game/Game.h"
#include "game/kits/Property.h"

namespace engine {
class MeshCollider;
}

namespace game {
struct PlatformMeshData;
struct PlatformShape;

// An arc segment of a ring: gives its renderer and its collider the meshes of its shape and angle when it starts, or
// when UpdateMesh is called earlier. Segments of the same shape and angle share them.
class PlatformMesh : public Component {
 public:
  // Its own meshes go with what shows them, also when it never woke up. When it goes alone, they stay.
  ~PlatformMesh() override {
    if (!meshFilter) DestroyGeneratedMeshes();
  }

  const PlatformShape* shape = nullptr;  // lives as long as the game
  float angle = 90;                      // its width in degrees

  // What differs from the shape on this segment alone. It then has meshes of its own.
  FloatProperty baseMeshScale = 1, height = 3, depth = 2, circleRadius = 5;
  FloatProperty divideHeight = 0.2f, divideWidth = 0.2f, divideDepth = 0.2f;
  BoolProperty bend = true;

  Ref<Renderer> meshFilter;  // found on its own object when none is given
  Ref<MeshCollider> meshCollider;
  Ref<Mesh> mesh, collisionMesh;

  void InitializeReferences();
  void UpdateMesh();
  void AssignMeshes();            // to the renderer and the collider
  void DestroyGeneratedMeshes();  // those of this segment alone; shared ones stay for the others
  bool HasOverrides() const;

  // The shared meshes, of exactly that angle.
  struct CachedMeshes {
    Ref<Mesh> visual, collision;
  };
  static bool TryGetCachedMeshesForAngle(const PlatformShape& shape, float angle, CachedMeshes& meshes);
  static bool TryGetCachedMeshForAngle(const PlatformShape& shape, float angle, Ref<Mesh>& mesh);  // the visual one
  static void CacheShapeMeshes(const PlatformShape& shape, float angle, const CachedMeshes& meshes);
  static void Prepare(const PlatformShape& shape, float angle);  // makes and shares them when there are none yet

 protected:
  void OnEnabled() override { FollowShape(); }
  void OnStart() override;

 private:
  void FollowShape();  // with all that is not overridden
  PlatformMeshData Describe() const;

  bool hasOwnMeshes_ = false;
};

}  // namespace game
