#pragma once
#include <cstdint>

namespace game {
struct League;

// The player's progress, as the profile shows it.
class PlayerProfileStats {
 public:
  // True if the profile can be opened. Races and leagues then show the player's own name and picture, not "YOU".
  static bool Enabled();
  static int LeagueIndex();
  static const League& CurrentLeague();
  static std::int64_t HighestScore();
  static std::int64_t TotalScore();
  static int FirstTryWins();
  static int SkinsUnlocked();
  static int SkinsTotal();
};

}  // namespace game
