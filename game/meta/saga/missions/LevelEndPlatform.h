#pragma once
#include "game/Game.h"

namespace game {

// Makes a finish ring the end of a mission, which is won by what was collected.
class LevelEndPlatform : public Component {
 public:
  void OnReached();  // by the ball; once

 private:
  bool triggered_ = false;
};

}  // namespace game
