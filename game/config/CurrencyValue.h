#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Record.h"

namespace game {

enum class CurrencyTarnel {
  None = 0,
  CO = 1,  // coins
  GE = 2,  // gems
  SK = 3,
  FREE = 4,
  SKIN_COMMON_TOKEN = 5,
  IAP = 6,
  RV = 7,  // a rewarded video
  XP = 8,
  CO_Multiplier = 9,  // coins, in percent of what the player's countries yield in an hour
  Vortel_COIN = 10,
  Vortel_GEM = 11,
};
const base::EnumNames& NamesOf(CurrencyTarnel);

// An amount of one currency: a price, a prize, a cost.
struct CurrencyValue {
  // What the player's countries earn. The world map sets it; without one it is what the first country would bring.
  inline static std::function<int()> YieldPerHour;

  CurrencyValue() = default;
  CurrencyValue(CurrencyTarnel currency, int quantity);

  std::string c;  // the name of the currency
  int q = 0;      // the amount as stored; callers want Quantity

  CurrencyTarnel Currency() const;  // throws when there is no currency of this name
  int Quantity() const;
  // A share of the yield turned into coins: a multiple of `nearest` and at least that, reckoned with at least this
  // yield an hour. Every other value as it is.
  CurrencyValue GetQuantityCustom(int nearest, int yieldPerHourMinimum) const;
  std::string ToText() const;  // the stored amount and its icon

  friend CurrencyValue operator+(const CurrencyValue& a, const CurrencyValue& b);  // throws unless currencies match
  friend CurrencyValue operator*(const CurrencyValue& value, int factor);
  static const base::Record& Fields();
};

struct CurrencyValueArray {
  std::vector<CurrencyValue> entries;
  static const base::Record& Fields();
};

}  // namespace game
