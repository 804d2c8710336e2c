#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace game {
class RuntimeStaticBatchingController;

// Draws what never moves as one merged mesh for each material, instead of the objects themselves.
class RuntimeStaticBatchingManager : public BaseSceneManager<RuntimeStaticBatchingManager> {
 public:
  static constexpr const char* Tag = "RuntimeStaticBatchingManager";

  bool executeOnStart = false;  // otherwise whoever registers waits for ExecuteAllPending
  Ref<GameObject> root;

  // The one in the loaded scenes. They are searched once only: one that comes later is not found.
  static Ref<RuntimeStaticBatchingManager> Instance();
  inline static bool accessed = false;  // they were searched

  void Register(RuntimeStaticBatchingController& controller);
  void ExecuteAllPending();
  void RefreshRoot();  // a new, empty one below its own object

 protected:
  void OnStart() override;

 private:
  std::vector<Ref<RuntimeStaticBatchingController>> pendingControllers_;
};

// Names objects that never move. Registers itself when it is created; a manager must be there by then.
class RuntimeStaticBatchingController : public Component {
 public:
  std::vector<Ref<GameObject>> staticObjects;
  std::vector<Ref<Mesh>> meshes;  // that these objects show, each once

  const std::vector<Ref<GameObject>>& StaticObjects() const { return staticObjects; }
  const std::vector<Ref<Mesh>>& Meshes() const { return meshes; }
  void Add(GameObject& object);  // and everything below it that is drawn
  void AddInternal(GameObject& object);

  // Merges them. The root gets the merged meshes, and the list loses what was destroyed.
  void Execute();
  static void Execute(std::vector<Ref<GameObject>>& objects, const std::vector<Ref<Mesh>>& meshes, GameObject& root);
  static bool CanCombine(const Ref<GameObject>& object);  // it is active, and physics does not move it

 protected:
  void OnCreated() override;
};

}  // namespace game
