#pragma once
#include "game/common/Game.h"

namespace game {

// Place it on items in the tower. Hides the item when the ball can no longer reach it, since it would cover the score.
// Shows the item again if the ball is revived above it.
class LeftBehind : public Component {
 protected:
  void OnFrame() override;

 private:
  bool isGone_ = false;
  Vec3 scale_;  // original scale
};

}  // namespace game
