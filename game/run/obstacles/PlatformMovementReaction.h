#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/run/obstacles/Direction.h"

namespace game {

// A ring that turns and sinks each time the ball touches it. It breaks after some touches.
class PlatformMovementReaction : public Component {
 public:
  std::vector<Ref<Transform>> objectToLeave;  // parts that stay in place: they become children of the tower
  float duration = 0.25f;
  float distance = 0;  // how far each touch moves the ring; negative: downwards
  int steps = 3;

  void Triggered(Direction direction);  // does nothing if the last touch was less than `duration` ago

 protected:
  void OnStart() override;

 private:
  float audioPitch_ = 1;
  int count_ = 0;
  bool ready_ = true;
};

// The part of such a ring on which the ball lands. Each renderer on it gets its own copy of its material.
class MovingObstacleTrigger : public Component {
 public:
  Direction direction = Direction::Right;

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
