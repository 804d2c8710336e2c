#pragma once
#include "game/Game.h"

namespace game {

// On what lies in the tower for the ball. When no bounce leads back to it, it goes: it would hang before the score.
class LeftBehind : public Component {
 protected:
  void OnFrame() override;
};

}  // namespace game
