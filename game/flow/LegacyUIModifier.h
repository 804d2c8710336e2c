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

  // Its steps.
  void CheckForNavBar();  // the bar takes the place of the scene's menu
  void CheckForSagaMap();
  void DeactivateLegacyMainMenu();

  Routine HoldPrewarmedScene();  // in place of an entry, for a scene that was loaded ahead

 protected:
  void OnStart() override;
};

}  // namespace game
