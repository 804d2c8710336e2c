#pragma once
#include "base/Log.h"

namespace game {

// What the player has in the second mode.
class PlayerInfo {
 public:
  static void InitValuesFromEconomy() { base::NotBuilt("the economy of the second mode"); }
  static void BeginFirstSymbolEvent() { base::NotBuilt("the symbol event"); }  // unless one is unlocked already
};

}  // namespace game
