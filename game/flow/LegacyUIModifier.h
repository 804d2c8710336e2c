#pragma once
#include <vector>

#include "game/Game.h"

namespace game {

// Completes each entry into its gameplay scene, and hides the menu of that scene.
class LegacyUIModifier : public Component {
 public:
  bool deactivateEverythingInList = true;  // false: switches off only the object of this component
  std::vector<Ref<GameObject>> deactivateList;

  void CompleteGameplayEntry();

  // The steps of an entry.
  void CheckForNavBar();  // shows the navigation bar in place of the scene's menu
  void CheckForSagaMap();
  void DeactivateLegacyMainMenu();

  Routine HoldPrewarmedScene();  // reports that the scene was loaded ahead; the player enters it later

 protected:
  void OnStart() override;
};

}  // namespace game
