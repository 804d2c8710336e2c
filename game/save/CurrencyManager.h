#pragma once
#include "base/Event.h"

namespace game {

// The player's coins and gems. Who spends compares with the price first: a balance stops at 0 and says nothing.
class CurrencyManager {
 public:
  static int GetCurrency();  // coins
  static void AddCurrency(int amount);
  static void SetCurrency(int amount);
  static int GetGem();
  static void AddGem(int amount);

  // The new balance, after each call above, also when it is the old one.
  inline static base::Event<int> CurrencyChanged;
  inline static base::Event<int> GemChanged;
};

}  // namespace game
