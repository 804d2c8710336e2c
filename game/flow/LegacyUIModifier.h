#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Completes every entry into its gameplay scene, and hides that scene's own menu.
class LegacyUIModifier : public Component {
 public:
  bool deactivateEverythingInList = true;  // false: switches off only its own object
  std::vector<Ref<GameObject>> deactivateList;

  void CompleteGameplayEntry();

  // The steps of an entry.
  void CheckForNavBar();  // the bar replaces the scene's menu
  void CheckForSagaMap();
  void DeactivateLegacyMainMenu();

  Routine HoldPrewarmedScene();  // replaces the entry for a scene that was loaded ahead

 protected:
  void OnStart() override;
};

}  // namespace game
