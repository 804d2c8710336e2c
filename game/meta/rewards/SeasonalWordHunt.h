#pragma once
#include "engine/platform/Preferences.h"

namespace game {

// Words to collect during a season.
class SeasonalWordHunt {
 public:
  static bool IsInProgress() { return false; }  // the player has a word to collect
  static bool Seen() { return engine::Preferences::GetInt("VTL_SeasonalWordHunt_Seen") == 1; }
};

}  // namespace game
