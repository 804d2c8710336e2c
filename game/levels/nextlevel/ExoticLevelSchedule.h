#pragma once
#include <vector>

#include "game/common/config/LevelType.h"

namespace game {
struct KWZExoticLevelsRemoteConfig;

// Tells which levels are bonus or boss levels. Such a level follows each multiple of `ExoticLevelsSeparation`, from the
// level `ExoticLevelsStart` on. The level `ExoticLevelsStart` is one as well if it is less than the separation. Counted
// from 1, a start of 10 and a separation of 5 give the levels 11, 16, 21 and so on; 3 and 5 give 3, 6, 11 and so on.
// Bonus and boss levels take turns.
class ExoticLevelSchedule {
 public:
  static bool IsScheduled(int levelIndex, LevelType type);  // `levelIndex` counts from 0
  static int CountBefore(int levelIndex, LevelType type);
  static std::vector<LevelType> GetActiveTypes();  // in the order in which they take turns
  // Returns the lowest level that may be of this type, counted from 1.
  static int GetMinimumLevel(const KWZExoticLevelsRemoteConfig& config, LevelType type);
};

}  // namespace game
