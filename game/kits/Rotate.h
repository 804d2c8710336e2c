#pragma once
#include "game/Game.h"

namespace game {

// Spins its object about the object's own axes.
class Rotate : public Component {
 public:
  float speed = 1;
  Vec3 eulerAngles;  // degrees a second at speed 1

 protected:
  void OnFrame() override;
};

}  // namespace game
