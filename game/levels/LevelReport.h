#pragma once
#include "game/levels/DifficultyEstimator.h"
#include "game/levels/LevelDataValidator.h"

namespace game {
struct LevelData;
struct LevelDataSettings;

// How hard a level is, for its authors.
struct LevelReport {
  LevelCheck check;
  LevelScore score;
  float dangerShare = 0;  // of all that is solid

  static LevelReport Of(const LevelData& level, const LevelDataSettings& settings);
};

}  // namespace game
