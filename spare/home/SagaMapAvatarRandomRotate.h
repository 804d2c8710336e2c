#pragma once
#include "game/common/Game.h"

namespace game {

// Spins its object, more and more slowly.
class SagaMapAvatarRandomRotate : public Component {
 public:
  Vec3 rotDirection;

  void ChangeRandomRot();  // gives it a new push in a random direction

 private:
  void OnFrame() override;
};

}  // namespace game
