#pragma once
#include "game/levels/LevelDataValidator.h"
#include "game/levels/difficulty/DifficultyEstimator.h"

namespace game {
struct LevelData;
struct LevelDataSettings;

// Describes the difficulty of a level for its authors.
struct LevelReport {
  LevelCheck check;
  LevelScore score;
  float dangerShare = 0;  // deadly degrees of all rings, as a share of all solid degrees

  static LevelReport Of(const LevelData& level, const LevelDataSettings& settings);
};

}  // namespace game
