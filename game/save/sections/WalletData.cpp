#include "game/save/sections/WalletData.h"

#include <algorithm>
#include <limits>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(WalletData, SaveDataBase, _coins, _gems, _chestKeys, _shieldBoosters, _feverBoosters,
                        _midasHandBoosters, _eventHeldBonusPoints, _eventBonusPoints)

const PrefsIO::Mirrored<WalletData> WalletData::balances_[] = {
    {.key = PlayerPrefsKeys::VORTEL_CURRENCY, .field = &WalletData::_coins, .least = 0, .whenAbsent = DefaultCoins},
    {.key = PlayerPrefsKeys::VORTEL_GEM, .field = &WalletData::_gems, .least = 0},
    {.key = "morvik:chest:keys", .field = &WalletData::_chestKeys, .least = 0},
    {.key = "BOOSTER_SHIELD_LAST_QUANTITY", .field = &WalletData::_shieldBoosters, .least = 0},
    {.key = "BOOSTER_FEVER_LAST_QUANTITY", .field = &WalletData::_feverBoosters, .least = 0},
    {.key = "BOOSTER_MIDASHAND_LAST_QUANTITY", .field = &WalletData::_midasHandBoosters, .least = 0},
    {.key = PlayerPrefsKeys::EVENT_HELD_BONUS_POINTS, .field = &WalletData::_eventHeldBonusPoints, .least = 0},
    {.key = PlayerPrefsKeys::EVENT_BONUS_POINTS, .field = &WalletData::_eventBonusPoints, .least = 0},
};

void WalletData::Set(int WalletData::* balance, int value) {
  if (!PrefsIO::Take(value, this->*balance)) return;
  for (const auto& known : balances_) {
    if (known.field == balance) Preferences::Set(known.key, value);
  }
  Changed();
}

WalletData WalletData::FromBalances(int coinCount, int gemCount) {
  WalletData wallet;
  wallet._coins = coinCount;
  wallet._gems = gemCount;
  return wallet;
}

std::vector<std::int64_t> WalletData::Balances() const {
  std::vector<std::int64_t> amounts;
  for (const auto& balance : balances_) amounts.push_back(this->*balance.field);
  return amounts;
}
void WalletData::SetBalances(const std::vector<std::int64_t>& amounts) {
  constexpr std::int64_t most = std::numeric_limits<int>::max();
  for (std::size_t i = 0; i < std::min(amounts.size(), std::size(balances_)); ++i) {
    this->*balances_[i].field = static_cast<int>(std::clamp<std::int64_t>(amounts[i], 0, most));
  }
}

bool WalletData::IsEmpty() const { return Balances() == WalletData().Balances(); }

void WalletData::Merge(const WalletData& other) {
  if (!IsEmpty()) return;
  for (const auto& balance : balances_) this->*balance.field = other.*balance.field;
}

bool WalletData::BringIntoRange() { return PrefsIO::BringIntoRange(balances_, *this); }

std::vector<std::string> WalletData::PlayerPrefsKeys() const {
  std::vector<std::string> keys;
  PrefsIO::AddKeys(balances_, keys);
  return keys;
}
void WalletData::ImportFromPlayerPrefs() { PrefsIO::Import(balances_, *this); }
void WalletData::RefreshFromPlayerPrefs() {
  if (PrefsIO::Pull(balances_, *this)) Changed();
}
void WalletData::WriteToPlayerPrefs() const { PrefsIO::Write(balances_, *this); }

}  // namespace game
