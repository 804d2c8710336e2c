#pragma once
#include <map>
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Merges the meshes of registered objects, one merged object for each material, so that many different meshes cost one
// draw call. Equal meshes need no merging: the renderer draws them together. The objects themselves stay visible.
class RuntimeDynamicBatchingController : public KnownFromStart<RuntimeDynamicBatchingController> {
 public:
  bool dontDestroyOnLoad = false;

  // Instantly: its mesh takes the place of what was merged before. Otherwise it waits for ApplyPendingChanges.
  void Add(GameObject& object, bool instantly = true);
  void AddRecursive(GameObject& object, bool instantly = true);
  void ApplyPendingChanges();  // what waits takes the place of all that was merged before
  void Clear();

  // What is merged of one material. Whoever makes one also destroys it.
  class CombineModel {
   public:
    explicit CombineModel(Material& material);  // adds an object to the active scene
    void Add(Renderer& meshFilter, bool instantly = true);
    void CombineMeshes(const std::vector<Ref<Renderer>>& meshFilters);  // in place of what was merged before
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
