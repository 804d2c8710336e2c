#pragma once
#include <map>
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Merges the meshes of registered objects into one object for each material, so that many different meshes need one
// draw call. Equal meshes need no merging, since the renderer draws them together. The caller must hide the original
// objects.
class RuntimeDynamicBatchingController : public KnownFromStart<RuntimeDynamicBatchingController> {
 public:
  bool dontDestroyOnLoad = false;

  // With `instantly`, the mesh replaces all meshes of its material that were merged before. Otherwise the object waits
  // for ApplyPendingChanges.
  void Add(GameObject& object, bool instantly = true);
  void AddRecursive(GameObject& object, bool instantly = true);
  void ApplyPendingChanges();  // the waiting objects replace everything that was merged before
  void Clear();

  // The merged meshes of one material. The code that creates a model must also destroy it.
  class CombineModel {
   public:
    explicit CombineModel(Material& material);  // adds an object to the active scene
    void Add(Renderer& meshFilter, bool instantly = true);
    void CombineMeshes(const std::vector<Ref<Renderer>>& meshFilters);  // replaces everything that was merged before
    void ApplyPendingChanges();
    void Destroy();
    bool Shows(const Material& material) const;

    Ref<GameObject> gameObject;
    Ref<Renderer> meshRenderer;
    Ref<Mesh> combinedMesh;
    std::vector<Ref<Renderer>> pendingMeshFilters;
  };

 protected:
  void OnCreated() override;
  void OnDestroyed() override { Clear(); }

 private:
  std::map<const Material*, CombineModel> combined_;
};

}  // namespace game
