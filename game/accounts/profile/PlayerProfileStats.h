#pragma once
#include <cstdint>

namespace game {
struct League;

// What the player's profile shows of his way through the game.
class PlayerProfileStats {
 public:
  static bool Enabled();  // others see him by his name and picture, and his profile can be opened
  static int LeagueIndex();
  static const League& CurrentLeague();
  static std::int64_t HighestScore();
  static std::int64_t TotalScore();
  static int FirstTryWins();
  static int SkinsUnlocked();
  static int SkinsTotal();
};

}  // namespace game
