#pragma once
#include "game/Game.h"

namespace game {

enum class PickupType { ChestRoomKey = 0, Letter = 1 };

// On a pick-up that belongs to a whole level: when the ball has fallen past it, another one waits further down.
class PickupMissedTrigger : public Component {
 public:
  PickupType currentPickupType = PickupType::ChestRoomKey;

 private:
  void OnFrame() override;
};

// How these move: up and down, and so that they are seen from the front wherever they are.
void Float(Transform& model);
void FaceCamera(Transform& model);
// Puts a copy over the ring with this index, somewhere beside the way straight down. None when the ring is gone.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
