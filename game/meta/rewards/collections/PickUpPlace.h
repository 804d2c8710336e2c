#pragma once
#include "game/Game.h"

namespace game {

// Puts a copy of a key or letter over the ring `Base::platforms[ring]`, behind the tower, and within reach of the ball
// if there is such a place. Returns null if the ring does not exist.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
