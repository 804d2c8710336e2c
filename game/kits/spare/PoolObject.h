#pragma once
#include "game/Game.h"

namespace game {

// Rises for a second, and goes back into the pool "TestPool". Shows how objects of a PoolManager live.
class PoolObject : public Component {
 public:
  static constexpr float c_TimeToFree = 1;  // seconds
  static constexpr float c_Speed = 5;       // units a second

 protected:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  double enableTime_ = 0;
};

}  // namespace game
