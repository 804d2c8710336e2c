#pragma once
#include "game/Game.h"

namespace game {

// A cloud that drifts across the map and comes back on the other side.
class SagaMapCloudMover : public Component {
 public:
  float moveSpeed = 0;  // along X
  Vec2 moveRange;

 private:
  void OnFrame() override;
};

}  // namespace game
