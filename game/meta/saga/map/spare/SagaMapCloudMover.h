#pragma once
#include "game/Game.h"

namespace game {

// A cloud that drifts across the map and comes back on the other side.
class SagaMapCloudMover : public Component {
 public:
  float _moveSpeed = 0;  // along X
  Vec2 _moveRange;

 private:
  void OnFrame() override;
};

}  // namespace game
