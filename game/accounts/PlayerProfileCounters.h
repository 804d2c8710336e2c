#pragma once
#include "base/Log.h"

namespace game {

// What the player's profile counts.
class PlayerProfileCounters {
 public:
  static void AddFirstTryWin() { base::NotBuilt("the counters of the player's profile"); }
};

}  // namespace game
