#pragma once
#include "game/Game.h"

namespace game {

// For scenes that may be opened first: without the SDK the game begins at its start.
class CheckAndStartCorrectScene : public Component {
 protected:
  void OnStart() override;
};

}  // namespace game
