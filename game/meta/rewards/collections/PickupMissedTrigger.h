#pragma once
#include <array>

#include "engine/scene/GameObject.h"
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

// For a pick-up that was taken: no other one comes, nor can one still be taken that the ball had missed before it was
// revived above it.
template <class PickUp>
void EndSearch(PickUp& taken) {
  if (const Ref<PickupMissedTrigger> missed = taken.Object().template FindBelow<PickupMissedTrigger>()) {
    missed->SetEnabled(false);
  }
  for (const Ref<PickUp>& other : All<PickUp>()) {
    if (other != &taken) other->Object().Destroy();
  }
}

// How these move: up and down, and so that they are seen from the front wherever they are.
void Float(const Ref<Transform>& model);
void FaceCamera(const Ref<Transform>& model);

}  // namespace game
