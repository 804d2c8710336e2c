#pragma once
#include <vector>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {
class RuntimeStaticBatchingController;

// Draws what never moves as one merged mesh for each material, instead of the objects themselves.
class RuntimeStaticBatchingManager : public SingletonMB<RuntimeStaticBatchingManager> {
 public:
  bool executeOnStart = false;  // otherwise whoever registers waits for ExecuteAllPending

  void Register(RuntimeStaticBatchingController& controller);
  void ExecuteAllPending();
  static void Execute(const std::vector<Ref<GameObject>>& objects, GameObject& root);  // which gets the merged meshes

 protected:
  void OnStart() override;

 private:
  std::vector<Ref<RuntimeStaticBatchingController>> pendingControllers_;
};

// Names objects that never move.
class RuntimeStaticBatchingController : public Component {
 public:
  std::vector<Ref<GameObject>> staticObjects;
  void Add(GameObject& object);  // and everything below it that is drawn

 protected:
  void OnCreated() override;
};

}  // namespace game
