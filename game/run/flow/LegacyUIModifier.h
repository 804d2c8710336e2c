#pragma once
#include <vector>

#include "game/common/Game.h"

namespace game {

// Belongs to the gameplay scene. When the player enters this scene, tells the SceneLoader that it is ready, and shows
// the navigation bar in place of the scene's old menu.
class LegacyUIModifier : public Component {
 public:
  bool deactivateEverythingInList = true;  // false: switches off only the object of this component
  std::vector<Ref<GameObject>> deactivateList;

  void CompleteGameplayEntry();

  // The steps of an entry.
  void CheckForNavBar();  // shows the navigation bar in place of the scene's menu
  void CheckForSagaMap();
  void DeactivateLegacyMainMenu();

  // Used if the scene is loaded before the player enters it: only reports that it is loaded.
  Routine HoldPrewarmedScene();

 protected:
  void OnStart() override;
};

}  // namespace game
