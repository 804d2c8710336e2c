#pragma once
#include "game/Game.h"

namespace game {

// Puts a copy of a key or letter over the ring `Base::platforms[ring]`, where the ball can reach it, but not straight
// below the ball. Returns null if the ring does not exist.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
