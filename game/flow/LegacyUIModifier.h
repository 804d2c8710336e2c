#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Completes every entry into the gameplay scene that it stands in, and hides that scene's own menu.
class LegacyUIModifier : public Component {
 public:
  bool deactivateEverythingInList = true;  // off: only its own object
  std::vector<Ref<GameObject>> deactivateList;

  void CompleteGameplayEntry();

 protected:
  void OnStart() override;

 private:
  void CheckForNavBar();
  void CheckForSagaMap();
  void DeactivateLegacyMainMenu();
  Routine HoldPrewarmedScene();
};

}  // namespace game
