#pragma once
#include <vector>

#include "game/Game.h"
#include "game/tower/Direction.h"

namespace game {

// A ring that turns and sinks each time the ball touches it, and finally breaks.
class PlatformMovementReaction : public Component {
 public:
  std::vector<Ref<Transform>> objectToLeave;  // do not move with the ring
  float duration = 0.25f;
  float distance = 0;  // upwards; mostly negative
  int steps = 3;

  void Triggered(Direction direction);  // does nothing while the ring still moves

 protected:
  void OnStart() override;

 private:
  float audioPitch_ = 1;
  int count_ = 0;
  bool ready_ = true;
};

// The part of such a ring on which the ball lands. Its visible parts have their own material.
class MovingObstacleTrigger : public Component {
 public:
  Direction direction = Direction::Right;

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
