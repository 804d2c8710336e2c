#include "game/tower/TurnBy.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

// Relative tweens add what is new in each frame to the value that they find, which is always 0 here.
Tween TurnBy(Transform& place, Vec3 axis, float degrees, float seconds) {
  const auto find = [](Transform&) { return 0.0f; };
  const auto turn = [axis](Transform& turned, float further) {
    turned.SetLocalRotation(turned.LocalRotation() * Rotation::Around(axis, further));
  };
  return TweenTo(place, find, turn, degrees, seconds).Relative();
}

}  // namespace game
