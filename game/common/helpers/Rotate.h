#pragma once
#include "game/common/Game.h"

namespace game {

// Turns its object around the object's own axes.
class Rotate : public Component {
 public:
  float speed = 1;
  Vec3 eulerAngles;  // degrees per second at speed 1

 protected:
  void OnFrame() override;
};

}  // namespace game
