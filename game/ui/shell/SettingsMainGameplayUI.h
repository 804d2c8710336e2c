#pragma once
#include "game/Game.h"

namespace game {

// Lets a button open the settings.
class SettingsMainGameplayUI : public Component {
 public:
  Ref<Button> button;  // none: whoever owns the button calls OnClick

  void OnClick();
  void OnShowGDPRClick();

 private:
  void OnCreated() override;
};

}  // namespace game
