#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Turns an object around its own axis by any angle. Transform::TurnTo takes the shorter direction instead.
Tween TurnBy(Transform& place, Vec3 axis, float degrees, float seconds);

}  // namespace game
