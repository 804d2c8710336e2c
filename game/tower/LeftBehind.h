#pragma once
#include "game/Game.h"

namespace game {

// Place it on items in the tower. Hides the item when no bounce can reach it any more, since it would cover the score.
// Shows it again for a ball that is revived above it.
class LeftBehind : public Component {
 protected:
  void OnFrame() override;

 private:
  bool isGone_ = false;
  Vec3 scale_;  // before it was hidden
};

}  // namespace game
