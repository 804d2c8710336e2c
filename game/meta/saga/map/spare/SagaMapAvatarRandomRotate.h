#pragma once
#include "game/Game.h"

namespace game {

// Lets its object spin, less and less.
class SagaMapAvatarRandomRotate : public Component {
 public:
  Vec3 rotDirection;

  void ChangeRandomRot();  // pushes it anew, some way round

 private:
  void OnFrame() override;
};

}  // namespace game
