#pragma once
#include <vector>

#include "game/config/LevelType.h"

namespace game {
struct KWZExoticLevelsRemoteConfig;

// Tells which levels are bonus or boss levels. From level `ExoticLevelsStart` of the configuration on, one in
// `ExoticLevelsSeparation` levels is such a level. Bonus and boss levels take turns.
class ExoticLevelSchedule {
 public:
  static bool IsScheduled(int levelIndex, LevelType type);  // `levelIndex` counts from 0
  static int CountBefore(int levelIndex, LevelType type);
  static std::vector<LevelType> GetActiveTypes();  // in the order in which they take turns
  // Returns the lowest level that may be of this type, counted from 1.
  static int GetMinimumLevel(const KWZExoticLevelsRemoteConfig& config, LevelType type);
};

}  // namespace game
