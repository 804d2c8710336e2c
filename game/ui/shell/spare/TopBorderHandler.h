#pragma once
#include "game/Game.h"

namespace game {

// The button at the top that leads to the main menu: it pulses, to be seen.
class TopBorderHandler : public Component {
 public:
  Ref<Transform> MainMenuButton;
  Ref<GameObject> MainMenuFX;

 private:
  void OnCreated() override;
};

}  // namespace game
