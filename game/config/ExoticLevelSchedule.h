#pragma once
#include <vector>

#include "game/config/LevelType.h"

namespace game {
struct KWZExoticLevelsRemoteConfig;

// Tells which levels are bonus or boss levels. This depends on `ExoticLevelsStart` and `ExoticLevelsSeparation` of the
// configuration: 10 and 5 give the levels 11, 16, 21 and so on, counted from 1; 3 and 5 give the levels 3, 6, 11 and so
// on. Bonus and boss levels take turns.
class ExoticLevelSchedule {
 public:
  static bool IsScheduled(int levelIndex, LevelType type);  // `levelIndex` counts from 0
  static int CountBefore(int levelIndex, LevelType type);
  static std::vector<LevelType> GetActiveTypes();  // in the order in which they take turns
  // Returns the lowest level that may be of this type, counted from 1.
  static int GetMinimumLevel(const KWZExoticLevelsRemoteConfig& config, LevelType type);
};

}  // namespace game
