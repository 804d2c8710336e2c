#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"

namespace game {
class RuntimeStaticBatchingController;

// Draws objects that never move as one merged mesh for each material, in place of the objects themselves.
class RuntimeStaticBatchingManager : public BaseSceneManager<RuntimeStaticBatchingManager> {
 public:
  static constexpr const char* Tag = "RuntimeStaticBatchingManager";

  bool executeOnStart = false;  // true: Register merges objects at once; false: they wait for ExecuteAllPending
  Ref<GameObject> root;

  // Returns the manager of the loaded scenes. Searches only at the first call, so it does not find a manager that is
  // loaded later.
  static Ref<RuntimeStaticBatchingManager> Instance();
  inline static bool accessed = false;  // true after the first search

  void Register(RuntimeStaticBatchingController& controller);
  void ExecuteAllPending();
  void RefreshRoot();  // destroys `root`, and replaces it by a new, empty child of this object

 protected:
  void OnStart() override;

 private:
  std::vector<Ref<RuntimeStaticBatchingController>> pendingControllers_;
};

// Lists objects that never move. Registers itself when it is created; the manager must exist by then.
class RuntimeStaticBatchingController : public Component {
 public:
  std::vector<Ref<GameObject>> staticObjects;
  std::vector<Ref<Mesh>> meshes;  // the meshes of these objects, each of them once

  const std::vector<Ref<GameObject>>& StaticObjects() const { return staticObjects; }
  const std::vector<Ref<Mesh>>& Meshes() const { return meshes; }
  void Add(GameObject& object);  // adds this object and all below it, if they have a renderer
  void AddInternal(GameObject& object);

  // Merges the objects. The merged meshes become children of this object, or of the given `root`. Destroyed objects are
  // removed from the list.
  void Execute();
  static void Execute(std::vector<Ref<GameObject>>& objects, const std::vector<Ref<Mesh>>& meshes, GameObject& root);
  static bool CanCombine(const Ref<GameObject>& object);  // true if the object is active and physics does not move it

 protected:
  void OnCreated() override;
};

}  // namespace game
