#pragma once
#include "game/common/Game.h"

namespace game {

// A shadow whose size grows with the distance of its target.
class MainMenuShadow : public Component {
 public:
  Ref<Transform> target;
  float min = 0, max = 1;  // size when the target is 0 and 5 units away

 protected:
  void OnFrame() override;
};

}  // namespace game
