#pragma once
#include "game/Game.h"

namespace game {

// Puts a copy of a key or letter over the ring with this index, somewhere beside the way straight down, where the ball
// can fetch it. None when the ring is gone.
Ref<GameObject> PutOverRing(const Template& pickUp, int ring);

}  // namespace game
