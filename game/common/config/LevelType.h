#pragma once
#include "base/Record.h"

namespace game {

enum class LevelType {
  NORMAL = 0,
  ASRM = 1,  // a bonus level
  BOSS = 2,
  ENDLESS = 3,
  MISSION = 4,
  FRUITS = 5,  // a themed level, see KWZThematicsLevelsConfig
};
const base::EnumNames& NamesOf(LevelType);

}  // namespace game
