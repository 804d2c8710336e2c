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
  CO_Multiplier = 9,  // coins, in percent of what the player's countries earn in an hour
  Vortel_COIN = 10,
  Vortel_GEM = 11,
};
const base::EnumNames& NamesOf(CurrencyTarnel);

// An amount of one currency, such as a price, a prize or a cost.
struct CurrencyValue {
  // Returns what the player's countries earn in an hour. Set by the world map; if empty, WorldV3Config::baseYield is
  // used.
  inline static std::function<int()> YieldPerHour;

  CurrencyValue() = default;
  CurrencyValue(CurrencyTarnel currency, int quantity);

  std::string c;  // the name of the currency
  int q = 0;      // the stored amount; callers usually need Quantity

  CurrencyTarnel Currency() const;  // throws if there is no currency with the name `c`
  int Quantity() const;             // the amount; for CO_Multiplier, the percentage converted to coins
  // Converts a percentage of the yield to coins, rounded to a multiple of `nearest`, but at least `nearest`. Uses
  // `yieldPerHourMinimum` if the yield is lower. Returns amounts of other currencies unchanged.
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
