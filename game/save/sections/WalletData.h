#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "game/save/sections/PrefsIO.h"
#include "game/save/sections/SaveDataBase.h"

namespace game {

// The player's coins, gems, keys, boosters and event points. A setter stores the new balance in its preference at once.
class WalletData : public SaveSection<WalletData> {
 public:
  static constexpr int DefaultCoins = 100;

  static WalletData FromBalances(int coins, int gems);

  int Coins() const { return _coins; }
  void SetCoins(int value) { Set(&WalletData::_coins, value); }
  int Gems() const { return _gems; }
  void SetGems(int value) { Set(&WalletData::_gems, value); }
  int ChestKeys() const { return _chestKeys; }
  int ShieldBoosters() const { return _shieldBoosters; }
  void SetShieldBoosters(int value) { Set(&WalletData::_shieldBoosters, value); }
  int FeverBoosters() const { return _feverBoosters; }
  void SetFeverBoosters(int value) { Set(&WalletData::_feverBoosters, value); }
  int MidasHandBoosters() const { return _midasHandBoosters; }
  void SetMidasHandBoosters(int value) { Set(&WalletData::_midasHandBoosters, value); }
  int EventHeldBonusPoints() const { return _eventHeldBonusPoints; }
  int EventBonusPoints() const { return _eventBonusPoints; }

  // All balances, in a fixed order. SetBalances stores no preferences.
  std::vector<std::int64_t> Balances() const;
  void SetBalances(const std::vector<std::int64_t>& amounts);  // brings impossible balances into range

  std::string Name() const override { return "wallet"; }
  bool IsEmpty() const override;
  void Merge(const WalletData& other);  // takes the balances of `other` only if this wallet is empty
  bool CloudWinsUnlessLocalChanged() const override { return true; }
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  void SetChestKeys(int value) { Set(&WalletData::_chestKeys, value); }
  void SetEventHeldBonusPoints(int value) { Set(&WalletData::_eventHeldBonusPoints, value); }
  void SetEventBonusPoints(int value) { Set(&WalletData::_eventBonusPoints, value); }

 private:
  static const PrefsIO::Mirrored<WalletData> balances_[8];  // all balances; add new ones at the end

  void Set(int WalletData::* balance, int value);

  int _coins = DefaultCoins;
  int _gems = 0;
  int _chestKeys = 0;
  int _shieldBoosters = 0;
  int _feverBoosters = 0;
  int _midasHandBoosters = 0;
  int _eventHeldBonusPoints = 0;
  int _eventBonusPoints = 0;
};

}  // namespace game
