#pragma once
#include "game/common/Game.h"

namespace game {

// Puts a copy of a pick-up, such as a key or letter, over the ring `Base::platforms[ring]`, on the side of the tower
// that is hidden at the start of a level. Prefers places that the ball can reach, but uses any place if there is none.
// Keeps away only from pick-ups that have a PickupMissedTrigger. Returns null if the ring does not exist.
// The object of the pick-up stands on the axis of the tower, and the part that the ball touches is a child of it, as
// AddReach in scenes/run/PickUps.cpp builds it.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
