#pragma once
#include <source_location>

#include "base/Event.h"

namespace game {

// The player's coins and gems. Compare with the price before spending: a balance never falls below 0. Changes are
// stored at the end of the frame. The log has a line for each change, with the place in the code that asked for it:
// "Coins: 1000 to 1200, by RaceModeManager.cpp:156".
class CurrencyManager {
  using Caller = std::source_location;

 public:
  inline static base::Event<int> CurrencyChanged, GemChanged;  // with the new balance, even if it has not changed

  static int GetCurrency();
  static void AddCurrency(int amount, const Caller& caller = Caller::current());  // negative to spend
  static void SetCurrency(int amount, const Caller& caller = Caller::current());
  static int GetGem();
  static void AddGem(int amount, const Caller& caller = Caller::current());
};

}  // namespace game
