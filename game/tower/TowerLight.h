#pragma once
#include "game/Game.h"
#include "game/kits/Orders.h"

namespace game {

// Passes the ball's position and the depth of the run to the renderer in each frame: light, shadows, fog and fever
// depend on them.
class TowerLight : public Component {
 public:
  float ballRadius = 1.7f;  // as drawn

 protected:
  void OnLateFrame() override;
  int LateOrder() const override { return LateMove::AfterCamera; }

 private:
  float height_ = 0;
  float fever_ = 0;
  float ownSky_ = 0;
  int ballJump_ = -1;
  int lastAttempt_ = -1;
};

}  // namespace game
