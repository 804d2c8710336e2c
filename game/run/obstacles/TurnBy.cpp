#include "game/run/obstacles/TurnBy.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

// The tween reads its own value as 0 in each frame, so it passes only the new part of the turn to `turn`.
Tween TurnBy(Transform& place, Vec3 axis, float degrees, float seconds) {
  const auto find = [](Transform&) { return 0.0f; };
  const auto turn = [axis](Transform& turned, float further) {
    turned.SetLocalRotation(turned.LocalRotation() * Rotation::Around(axis, further));
  };
  return TweenTo(place, find, turn, degrees, seconds).Relative();
}

}  // namespace game
