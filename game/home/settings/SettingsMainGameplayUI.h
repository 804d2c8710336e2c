#pragma once
#include "game/common/Game.h"

namespace game {

// Opens the settings with a button.
class SettingsMainGameplayUI : public Component {
 public:
  Ref<Button> button;  // null: the owner of the button calls OnClick

  void OnClick();
  void OnShowGDPRClick();

 private:
  void OnCreated() override;
};

}  // namespace game
