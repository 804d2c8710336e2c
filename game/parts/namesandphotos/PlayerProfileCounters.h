/*
 * Gives access to counters in the preferences and holds no copy of them itself.
 */
#pragma once
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"

namespace game {

// Counters that are shown in the player's profile.
class PlayerProfileCounters {
 public:
  static constexpr const char* FirstTryWinsKey = PlayerPrefsKeys::PROFILE_FIRST_TRY_WINS;

  static int FirstTryWins() { return engine::Preferences::GetInt(FirstTryWinsKey); }
  static void AddFirstTryWin() { engine::Preferences::Set(FirstTryWinsKey, FirstTryWins() + 1); }
  // Returned as 64 bits, so a total above 2,147,483,647 still fits.
  static std::int64_t TotalScore() { return PlayerPrefsLong::Get(PlayerPrefsKeys::LEADERBOARD_SCORE); }
};

}  // namespace game
