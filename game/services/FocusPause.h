#pragma once
#include "game/Game.h"

namespace game {

// Stands a run still while something of the phone lies over the game, as the shade of notifications does: the player
// still sees the ball, but cannot steer it. A window of another app may float there for good, and leave the game its
// touches: the first of them lets the run go on. Lives as long as the program.
class FocusPause : public Component {
  void OnFocus(bool focused) override;
  void OnFrame() override;
};

}  // namespace game
