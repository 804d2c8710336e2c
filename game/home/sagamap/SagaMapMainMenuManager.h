#pragma once
#include "game/common/helpers/BaseSceneManager.h"

namespace game {

// The menu over the map. Only active if the configuration makes the map the main menu (IsSagaMapMainMenu).
class SagaMapMainMenuManager : public BaseSceneManager<SagaMapMainMenuManager> {
 public:
  Ref<Button> PlayLevelButton;     // a press removes the focus from all tabs of the navigation bar
  Ref<GameObject> MainMenuObject;  // other objects that are shown and hidden with the menu

  void SetMapButtonUnfocus();
  void OnShowGameCenterClick();
  void OnShowGDPRClick();

 private:
  void OnCreated() override { instance_ = this; }  // the latest instance, even if it is not shown
  void OnStart() override;
};

}  // namespace game
