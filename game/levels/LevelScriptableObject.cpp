/*
 * Lists the level's fields for Record and turns all rings to the angle of the first.
 */
#include "game/levels/LevelScriptableObject.h"

namespace game {
RECORD_FIELDS(LevelScriptableObject, platforms, boosts, isBonus, customColorTheme, LevelType)

void LevelScriptableObject::SetAllPlatformsAngle() {
  // An empty level is left as it is, since front() is reached only inside the loop.
  for (PlatformData& platform : platforms) platform.platformAngle = platforms.front().platformAngle;
}

}  // namespace game
