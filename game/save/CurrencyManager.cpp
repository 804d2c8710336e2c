#include "game/save/CurrencyManager.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string_view>

#include "base/Log.h"
#include "game/save/SaveData.h"
#include "game/save/sections/WalletData.h"

namespace game {

static int Sum(int balance, int amount) {
  return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{balance} + amount, 0, std::numeric_limits<int>::max()));
}

static void Tell(const char* what, int before, int balance, const std::source_location& caller) {
  if (balance == before) return;
  const std::string_view file = caller.file_name();
  base::LogInfo("{}: {} to {}, by {}:{}", what, before, balance, file.substr(file.rfind('/') + 1), caller.line());
}

int CurrencyManager::GetCurrency() { return SaveData::Wallet().Coins(); }
void CurrencyManager::AddCurrency(int amount, const Caller& caller) { SetCurrency(Sum(GetCurrency(), amount), caller); }
void CurrencyManager::SetCurrency(int amount, const Caller& caller) {
  const int balance = std::max(amount, 0);
  Tell("Coins", GetCurrency(), balance, caller);
  SaveData::Wallet().SetCoins(balance);
  CurrencyChanged.Raise(balance);
}

int CurrencyManager::GetGem() { return SaveData::Wallet().Gems(); }
void CurrencyManager::AddGem(int amount, const Caller& caller) {
  const int balance = Sum(GetGem(), amount);
  Tell("Gems", GetGem(), balance, caller);
  SaveData::Wallet().SetGems(balance);
  GemChanged.Raise(balance);
}

}  // namespace game
