/*
 * Lists the names of the level types in numeric order.
 */
#include "game/common/config/LevelType.h"

namespace game {
ENUM_NAMES(LevelType, NORMAL, ASRM, BOSS, ENDLESS, MISSION, FRUITS)
}  // namespace game
