#pragma once
#include "game/Game.h"

namespace game {

// Makes a finish ring the end of a mission, which the collected pick-ups decide.
class LevelEndPlatform : public Component {
 public:
  void OnReached();  // call when the ball arrives; works once

 private:
  bool triggered_ = false;
};

}  // namespace game
