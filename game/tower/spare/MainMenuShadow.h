#pragma once
#include "game/Game.h"

namespace game {

// A shadow that grows with the distance of what throws it.
class MainMenuShadow : public Component {
 public:
  Ref<Transform> target;
  float min = 0, max = 1;  // its size right below the target, and 5 units away

 protected:
  void OnFrame() override;
};

}  // namespace game
