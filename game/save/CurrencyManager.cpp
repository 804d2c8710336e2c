#include "game/save/CurrencyManager.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "game/save/SaveData.h"
#include "game/save/WalletData.h"

namespace game {

static int Sum(int balance, int amount) {
  return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{balance} + amount, 0, std::numeric_limits<int>::max()));
}

int CurrencyManager::GetCurrency() { return SaveData::Wallet().Coins(); }
void CurrencyManager::AddCurrency(int amount) { SetCurrency(Sum(GetCurrency(), amount)); }
void CurrencyManager::SetCurrency(int amount) {
  const int balance = std::max(amount, 0);
  SaveData::Wallet().SetCoins(balance);
  CurrencyChanged.Raise(balance);
}

int CurrencyManager::GetGem() { return SaveData::Wallet().Gems(); }
void CurrencyManager::AddGem(int amount) {
  const int balance = Sum(GetGem(), amount);
  SaveData::Wallet().SetGems(balance);
  GemChanged.Raise(balance);
}

}  // namespace game
