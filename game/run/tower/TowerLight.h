#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"

namespace game {

// Passes a RunLight to the renderer in each frame: the position of the ball, the height of the next ring, and the
// strength of the fever. Light, shadows and fog depend on these values.
class TowerLight : public Component {
 public:
  float ballRadius = 1.7f;  // radius of the visible ball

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
