#pragma once
#include "game/common/Game.h"

namespace game {

// Checks that the ball stands where a run can begin.
class GameplaySpawnSafety {
 public:
  static bool IsFinite(Vec3 vector);
  // Throws with a description of what is wrong. Call it before the ball's physics start: while the ball is kinematic
  // and detects no collisions.
  static void Validate(Ref<Body> player, Vec3 expectedPosition, Ref<GameObject> startingPlatform, Ref<Camera> camera);
};

}  // namespace game
