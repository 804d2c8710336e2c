#pragma once
#include "game/Game.h"

namespace game {

// Puts a copy of a key or letter over the ring `Base::platforms[ring]`, on the side of the tower that is hidden at the
// start of a level. Prefers places that the ball can reach, but uses any place if there is none. Returns null if the
// ring does not exist.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
