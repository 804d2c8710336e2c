#pragma once
#include <vector>

#include "game/Game.h"
#include "game/tower/Direction.h"

namespace game {

// A ring that turns and sinks each time the ball touches it. It breaks after some touches.
class PlatformMovementReaction : public Component {
 public:
  std::vector<Ref<Transform>> objectToLeave;  // these parts do not move with the ring
  float duration = 0.25f;
  float distance = 0;  // distance upwards, so it is usually negative
  int steps = 3;

  void Triggered(Direction direction);  // does nothing while the ring is still moving

 protected:
  void OnStart() override;

 private:
  float audioPitch_ = 1;
  int count_ = 0;
  bool ready_ = true;
};

// The part of such a ring on which the ball lands. Gives its visible parts a material of their own.
class MovingObstacleTrigger : public Component {
 public:
  Direction direction = Direction::Right;

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
