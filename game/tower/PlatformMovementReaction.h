#pragma once
#include <vector>

#include "game/Game.h"
#include "game/tower/Direction.h"

namespace game {

// A ring that turns round and sinks whenever the ball touches it, and breaks in the end.
class PlatformMovementReaction : public Component {
 public:
  std::vector<Ref<Transform>> objectToLeave;  // stay where they are
  float duration = 0.25f;
  float distance = 0;  // up; mostly negative
  int steps = 3;

  void Triggered(Direction direction);  // not while it still moves

 protected:
  void OnStart() override;

 private:
  float audioPitch_ = 1;
  int count_ = 0;
  bool ready_ = true;
};

// Part of such a ring, where the ball lands. What is seen of it has a material of its own.
class MovingObstacleTrigger : public Component {
 public:
  Direction direction = Direction::Right;

 protected:
  void OnStart() override;
  void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
