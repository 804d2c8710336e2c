#pragma once
#include <vector>

#include "game/config/LevelType.h"

namespace game {
struct KWZExoticLevelsRemoteConfig;

// Tells which levels are bonus or boss levels. The configuration says where they begin and how many levels lie between
// them; the types take turns.
class ExoticLevelSchedule {
 public:
  static bool IsScheduled(int levelIndex, LevelType type);  // `levelIndex` counts from 0
  static int CountBefore(int levelIndex, LevelType type);
  static std::vector<LevelType> GetActiveTypes();  // in the order in which they take turns
  static int GetMinimumLevel(const KWZExoticLevelsRemoteConfig& config, LevelType type);  // counts from 1
};

}  // namespace game
