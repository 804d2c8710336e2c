#pragma once
#include "game/common/Game.h"

namespace game {

// An example of an object of a PoolManager: moves up for a second, then returns to the pool "TestPool".
class PoolObject : public Component {
 public:
  static constexpr float c_TimeToFree = 1;  // seconds
  static constexpr float c_Speed = 5;       // units per second

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  double enableTime_ = 0;
};

}  // namespace game
