/*
 * Implements amounts that store their currency by name and look up the enum value when it is
 * needed. Amounts of CO_Multiplier are percentages of an hourly yield; Quantity and
 * GetQuantityCustom turn them into coins with different rounding, while sums, products and ToText
 * work on the stored number.
 */
#include "game/common/config/CurrencyValue.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "base/Log.h"
#include "base/Maths.h"
#include "game/common/Game.h"
#include "game/common/config/WorldConfigs.h"

namespace game {
ENUM_NAMES(CurrencyTarnel, None, CO, GE, SK, FREE, SKIN_COMMON_TOKEN, IAP, RV, XP, CO_Multiplier, Vortel_COIN,
           Vortel_GEM)
RECORD_FIELDS(CurrencyValue, c, q)
RECORD_FIELDS(CurrencyValueArray, entries)

static int CurrentYield() {
  return CurrencyValue::YieldPerHour ? CurrencyValue::YieldPerHour() : Config<WorldV3Config>().baseYield;
}

CurrencyValue::CurrencyValue(CurrencyTarnel currency, int quantity) : c(NameOf(currency)), q(quantity) {}

CurrencyTarnel CurrencyValue::Currency() const {
  for (const EnumNames::Entry& entry : NamesOf(CurrencyTarnel()).entries) {
    if (c == entry.name) return static_cast<CurrencyTarnel>(entry.value);
  }
  // A default CurrencyValue ends here too: its name is empty, which is not the same as None.
  throw std::invalid_argument("unknown currency '" + c + "'");
}

int CurrencyValue::Quantity() const {
  if (Currency() != CurrencyTarnel::CO_Multiplier) return q;
  const int yield = CurrentYield();
  LogInfo("Quantity: q:{} WorldV3EconomyController.Instance.ClaimState.YieldPerHour:{}", q, yield);
  // Drops the fraction before rounding to tens, which can change the result. With q = 50 and a
  // yield of 51, 25.5 becomes 25, then 2.5 tens, which nearbyint rounds to the even 2 in the
  // default mode: 20 coins, not 30.
  const int coins = RoundToInt(std::trunc(static_cast<float>(q) / 100 * static_cast<float>(yield)));
  const int rounded = RoundToInt(std::nearbyint(coins / 10.0) * 10);
  LogInfo("Quantity: tmp:{} {}", coins, rounded);
  return std::max(rounded, 10);
}

CurrencyValue CurrencyValue::GetQuantityCustom(int nearest, int yieldPerHourMinimum) const {
  if (Currency() != CurrencyTarnel::CO_Multiplier) return *this;
  const int yield = std::max(CurrentYield(), yieldPerHourMinimum);
  // Counts in steps of `nearest`, which must not be zero. With q = 150, a yield of 333 and
  // `nearest` 50, 9.99 steps become 10, so the result is 500 CO.
  const float steps = static_cast<float>(q) / 100 * static_cast<float>(yield) / static_cast<float>(nearest);
  return {CurrencyTarnel::CO, std::max(RoundToInt(1.0 * nearest * std::nearbyint(steps)), nearest)};
}

std::string CurrencyValue::ToText() const { return Format("{}<sprite name={}>", q, c); }

// Adds the stored amounts. A sum of percentages stays a percentage.
CurrencyValue operator+(const CurrencyValue& a, const CurrencyValue& b) {
  if (a.Currency() != b.Currency()) throw std::invalid_argument("Currencies must match");
  // The factor 1.0 makes this a sum of doubles, so it cannot overflow as an int before RoundToInt.
  return {a.Currency(), RoundToInt(1.0 * a.q + b.q)};
}

CurrencyValue operator*(const CurrencyValue& value, int factor) {
  return {value.Currency(), RoundToInt(1.0 * value.q * factor)};
}

}  // namespace game
