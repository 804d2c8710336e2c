#pragma once
#include "engine/tween/Ease.h"
#include "game/common/Game.h"
#include "game/run/obstacles/Direction.h"

namespace game {

// A part of a ring that trembles and then turns over, again and again.
class FlippingObstacle : public Component {
 public:
  Ref<Transform> axe;  // turns about its own X axis
  Direction direction = Direction::Right;
  engine::Ease ease = engine::Ease::Linear;
  bool isAuto = false;  // false: does not move
  float duration = 0.25f;
  float angle = 90;
  float delay = 0.5f;  // seconds from the beginning of one turn to that of the next

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Flip();
};

}  // namespace game
