#pragma once
#include "game/common/Game.h"

namespace game {

// The finish ring of a mission. The mission ends when the ball arrives, and is won with enough collected pick-ups.
class LevelEndPlatform : public Component {
 public:
  void OnReached();  // call when the ball arrives; works once

 private:
  bool triggered_ = false;
};

}  // namespace game
