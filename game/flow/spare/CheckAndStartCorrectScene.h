#pragma once
#include "game/Game.h"

namespace game {

// Place it in scenes that may be opened first. Loads the first scene of the game if the SDK has not started.
class CheckAndStartCorrectScene : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
