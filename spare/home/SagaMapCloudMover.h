#pragma once
#include "game/common/Game.h"

namespace game {

// Moves a cloud across the map, and starts again on the other side.
class SagaMapCloudMover : public Component {
 public:
  float moveSpeed = 0;  // along X
  Vec2 moveRange;

 private:
  void OnFrame() override;
};

}  // namespace game
