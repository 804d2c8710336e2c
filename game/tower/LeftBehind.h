#pragma once
#include "game/Game.h"

namespace game {

// On what lies in the tower for the ball. When no bounce leads back to it, it goes: it would hang before the score. A
// ball that was revived above it finds it again.
class LeftBehind : public Component {
 protected:
  void OnFrame() override;

 private:
  bool isGone_ = false;
  Vec3 scale_;  // before it went
};

}  // namespace game
