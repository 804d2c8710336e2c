#pragma once
#include <optional>

#include "engine/platform/Preferences.h"

namespace game {

// Words to collect during a season.
class SeasonalWordHunt {
 public:
  // For the last word, until the player opens its chest.
  struct Prize {
    int skin = 0;  // 0: none
    int coins = 0;
  };
  static bool HasPendingPrize() { return false; }
  static std::optional<Prize> ClaimPendingPrize() { return {}; }  // it belongs to the player when this returns

  static bool IsInProgress() { return false; }  // the player has a word to collect
  static bool Seen() { return engine::Preferences::GetInt("VTL_SeasonalWordHunt_Seen") == 1; }
};

}  // namespace game
