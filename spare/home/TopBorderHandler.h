#pragma once
#include "game/common/Game.h"

namespace game {

// Lets the button at the top that leads to the main menu pulse, to draw attention.
class TopBorderHandler : public Component {
 public:
  Ref<Transform> MainMenuButton;
  Ref<GameObject> MainMenuFX;

 private:
  void OnCreated() override;
};

}  // namespace game
