#pragma once
#include "base/Event.h"

namespace game {

// The player's coins and gems, for everybody who earns or spends them. Compare with the price before spending: a
// balance never falls below 0. What changed is stored at the end of the frame.
class CurrencyManager {
 public:
  inline static base::Event<int> CurrencyChanged, GemChanged;  // with the new balance, also when it is the old one

  static int GetCurrency();
  static void AddCurrency(int amount);  // negative to spend
  static void SetCurrency(int amount);
  static int GetGem();
  static void AddGem(int amount);
};

}  // namespace game
