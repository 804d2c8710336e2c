#pragma once
#include "game/Game.h"

namespace game {

// The menu over the map. It is only there when the map is the main menu.
class SagaMapMainMenuManager : public Component {
 public:
  static Ref<SagaMapMainMenuManager> Instance();  // the latest one, also while it is not shown

  Ref<Button> PlayLevelButton;     // takes the focus from the navigation bar
  Ref<GameObject> MainMenuObject;  // what else comes and goes with the menu

  void SetMapButtonUnfocus();
  void OnShowGameCenterClick();
  void OnShowGDPRClick();

 private:
  void OnCreated() override { instance_ = this; }
  void OnStart() override;
  inline static Ref<SagaMapMainMenuManager> instance_;
};

}  // namespace game
