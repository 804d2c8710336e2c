#pragma once
#include <cstdint>

namespace game {
struct League;

// The player's progress, as the profile shows it.
class PlayerProfileStats {
 public:
  static bool Enabled();  // true if the profile can be opened, and others see the player's name and picture
  static int LeagueIndex();
  static const League& CurrentLeague();
  static std::int64_t HighestScore();
  static std::int64_t TotalScore();
  static int FirstTryWins();
  static int SkinsUnlocked();
  static int SkinsTotal();
};

}  // namespace game
