#pragma once
#include "game/kits/BaseSceneManager.h"

namespace game {

// The menu over the map. It is only there when the map is the main menu.
class SagaMapMainMenuManager : public BaseSceneManager<SagaMapMainMenuManager> {
 public:
  Ref<Button> PlayLevelButton;     // takes the focus from the navigation bar
  Ref<GameObject> MainMenuObject;  // what else comes and goes with the menu

  void SetMapButtonUnfocus();
  void OnShowGameCenterClick();
  void OnShowGDPRClick();

 private:
  void OnCreated() override { instance_ = this; }  // the latest one counts, also while it is not shown
  void OnStart() override;
};

}  // namespace game
