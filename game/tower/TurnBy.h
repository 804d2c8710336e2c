#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Turns a place about an axis of its own, by any angle. Transform::TurnTo goes the short way instead.
Tween TurnBy(Transform& place, Vec3 axis, float degrees, float seconds);

}  // namespace game
