#pragma once
#include "engine/tween/Ease.h"
#include "game/Game.h"
#include "game/tower/Direction.h"

namespace game {

// Part of a ring that trembles and turns over, again and again.
class FlippingObstacle : public Component {
 public:
  Ref<Transform> axe;  // turns about its own X axis
  Direction direction = Direction::Right;
  engine::Ease ease = engine::Ease::Linear;
  bool isAuto = false;
  float duration = 0.25f;
  float angle = 90;
  float delay = 0.5f;  // from one turn to the next

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine Flip();
};

}  // namespace game
