#include "game/save/WalletData.h"

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/save/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(WalletData, SaveDataBase, _coins, _gems, _chestKeys, _shieldBoosters, _feverBoosters,
                        _midasHandBoosters, _eventHeldBonusPoints, _eventBonusPoints)

static constexpr const char *coins = PlayerPrefsKeys::VORTEL_CURRENCY, *gems = PlayerPrefsKeys::VORTEL_GEM,
                            *chestKeys = "morvik:chest:keys", *shields = "BOOSTER_SHIELD_LAST_QUANTITY",
                            *fevers = "BOOSTER_FEVER_LAST_QUANTITY", *midasHands = "BOOSTER_MIDASHAND_LAST_QUANTITY",
                            *heldPoints = "EVENT_HELD_BONUS_POINTS", *points = "EVENT_BONUS_POINTS";

void WalletData::Set(const char* key, int& balance, int value) {
  if (balance == value) return;
  balance = value;
  Preferences::Set(key, value);
  Changed();
}

void WalletData::SetCoins(int value) { Set(coins, _coins, value); }
void WalletData::SetGems(int value) { Set(gems, _gems, value); }
void WalletData::SetChestKeys(int value) { Set(chestKeys, _chestKeys, value); }
void WalletData::SetShieldBoosters(int value) { Set(shields, _shieldBoosters, value); }
void WalletData::SetFeverBoosters(int value) { Set(fevers, _feverBoosters, value); }
void WalletData::SetMidasHandBoosters(int value) { Set(midasHands, _midasHandBoosters, value); }
void WalletData::SetEventHeldBonusPoints(int value) { Set(heldPoints, _eventHeldBonusPoints, value); }
void WalletData::SetEventBonusPoints(int value) { Set(points, _eventBonusPoints, value); }

WalletData WalletData::FromBalances(int coinCount, int gemCount) {
  WalletData wallet;
  wallet._coins = coinCount;
  wallet._gems = gemCount;
  return wallet;
}

bool WalletData::IsEmpty() const { return ContentJson() == WalletData().Json(); }

void WalletData::Merge(const WalletData& other) {
  if (!IsEmpty()) return;
  _coins = other._coins;
  _gems = other._gems;
  _chestKeys = other._chestKeys;
  _shieldBoosters = other._shieldBoosters;
  _feverBoosters = other._feverBoosters;
  _midasHandBoosters = other._midasHandBoosters;
  _eventHeldBonusPoints = other._eventHeldBonusPoints;
  _eventBonusPoints = other._eventBonusPoints;
}

std::vector<std::string> WalletData::PlayerPrefsKeys() const {
  return {coins, gems, chestKeys, shields, fevers, midasHands, heldPoints, points};
}

void WalletData::ImportFromPlayerPrefs() {
  _coins = Preferences::GetInt(coins, DefaultCoins);
  _gems = Preferences::GetInt(gems);
  _chestKeys = Preferences::GetInt(chestKeys);
  _shieldBoosters = Preferences::GetInt(shields);
  _feverBoosters = Preferences::GetInt(fevers);
  _midasHandBoosters = Preferences::GetInt(midasHands);
  _eventHeldBonusPoints = Preferences::GetInt(heldPoints);
  _eventBonusPoints = Preferences::GetInt(points);
}

void WalletData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(coins, _coins);
  changed |= PrefsIO::Pull(gems, _gems);
  changed |= PrefsIO::Pull(chestKeys, _chestKeys);
  changed |= PrefsIO::Pull(shields, _shieldBoosters);
  changed |= PrefsIO::Pull(fevers, _feverBoosters);
  changed |= PrefsIO::Pull(midasHands, _midasHandBoosters);
  changed |= PrefsIO::Pull(heldPoints, _eventHeldBonusPoints);
  changed |= PrefsIO::Pull(points, _eventBonusPoints);
  if (changed) Changed();
}

void WalletData::WriteToPlayerPrefs() const {
  PrefsIO::SetInt(coins, _coins, DefaultCoins);
  PrefsIO::SetInt(gems, _gems);
  PrefsIO::SetInt(chestKeys, _chestKeys);
  PrefsIO::SetInt(shields, _shieldBoosters);
  PrefsIO::SetInt(fevers, _feverBoosters);
  PrefsIO::SetInt(midasHands, _midasHandBoosters);
  PrefsIO::SetInt(heldPoints, _eventHeldBonusPoints);
  PrefsIO::SetInt(points, _eventBonusPoints);
}

}  // namespace game
