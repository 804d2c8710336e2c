#pragma once
#include "game/common/Game.h"

namespace game {

// Place it in scenes that may be opened without the start of the game. Opens the scene `Preload` if the SDK has not
// started.
class CheckAndStartCorrectScene : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
