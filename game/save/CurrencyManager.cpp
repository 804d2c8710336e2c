#include "game/save/CurrencyManager.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {
using engine::Preferences;

static int Balance(std::int64_t amount) {
  return static_cast<int>(std::clamp<std::int64_t>(amount, 0, std::numeric_limits<int>::max()));
}

int CurrencyManager::GetCurrency() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENCY, 100); }
void CurrencyManager::AddCurrency(int amount) { SetCurrency(Balance(std::int64_t{GetCurrency()} + amount)); }
void CurrencyManager::SetCurrency(int amount) {
  const int coins = Balance(amount);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENCY, coins);
  CurrencyChanged.Raise(coins);
}

int CurrencyManager::GetGem() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_GEM); }
void CurrencyManager::AddGem(int amount) {
  const int gems = Balance(std::int64_t{GetGem()} + amount);
  Preferences::Set(PlayerPrefsKeys::VORTEL_GEM, gems);
  GemChanged.Raise(gems);
}

}  // namespace game
