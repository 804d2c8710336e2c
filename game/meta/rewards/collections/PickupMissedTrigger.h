#pragma once
#include <array>

#include "game/Game.h"

namespace game {

enum class PickupType { ChestRoomKey = 0, Letter = 1 };

// On a pick-up that belongs to a whole level: when the ball has fallen past it, another one waits further down.
class PickupMissedTrigger : public Component {
 public:
  PickupType currentPickupType = PickupType::ChestRoomKey;
  inline static std::array<Ref<PickupMissedTrigger>, 2> latest;  // of each kind

 private:
  void OnStart() override { latest[static_cast<std::size_t>(currentPickupType)] = this; }
  void OnFrame() override;
};

// How these move: up and down, and so that they are seen from the front wherever they are.
void Float(Transform& model);
void FaceCamera(Transform& model);
// Puts a copy over the ring with this index, somewhere beside the way straight down. None when the ring is gone.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
