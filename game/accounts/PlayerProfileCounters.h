#pragma once
#include "engine/platform/Preferences.h"

namespace game {

// What the player's profile counts.
class PlayerProfileCounters {
 public:
  static int FirstTryWins() { return engine::Preferences::GetInt(firstTryWins); }
  static void AddFirstTryWin() { engine::Preferences::Set(firstTryWins, FirstTryWins() + 1); }

 private:
  static constexpr const char* firstTryWins = "PlayerProfile.firstTryWins";
};

}  // namespace game
