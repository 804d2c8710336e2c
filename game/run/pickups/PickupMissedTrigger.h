#pragma once
#include <array>

#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// A further type needs room in PickupMissedTrigger::latest and in AutoPlayer::fetching_.
enum class PickupType { ChestRoomKey = 0, Letter = 1 };

// Add this component to a key or letter in the tower. When the ball has fallen past it, places another one further
// down, if the level has room for it.
class PickupMissedTrigger : public Component {
 public:
  PickupType currentPickupType = PickupType::ChestRoomKey;
  inline static std::array<Ref<PickupMissedTrigger>, 2> latest;  // one for each type

 private:
  void OnStart() override { latest[static_cast<std::size_t>(currentPickupType)] = this; }
  void OnFrame() override;
};

// Call when a pick-up is taken: no further one appears, and others are removed, since the ball may be revived above
// them.
template <class PickUp>
void EndSearch(PickUp& taken) {
  if (const Ref<PickupMissedTrigger> missed = taken.Object().template FindBelow<PickupMissedTrigger>()) {
    missed->SetEnabled(false);
  }
  for (const Ref<PickUp>& other : All<PickUp>()) {
    if (other != &taken) other->Object().Destroy();
  }
}

void Float(const Ref<Transform>& model);       // call once: moves the pick-up up and down from now on
void FaceCamera(const Ref<Transform>& model);  // call in each frame: turns the pick-up to the camera

}  // namespace game
