#pragma once
#include "base/Event.h"

namespace game {

class CurrencyManager {
 public:
  inline static base::Event<int> CurrencyChanged, GemChanged;
  static int GetCurrency();
  static void AddCurrency(int amount);
};

}  // namespace game
