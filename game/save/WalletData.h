#pragma once
#include <string>
#include <vector>

#include "game/save/SaveDataBase.h"

namespace game {

// What the player owns. A setter stores the new balance in its preference at once.
class WalletData final : public SaveSection<WalletData> {
 public:
  static constexpr int DefaultCoins = 100;

  static WalletData FromBalances(int coins, int gems);

  int Coins() const { return _coins; }
  void SetCoins(int value);
  int Gems() const { return _gems; }
  void SetGems(int value);
  int ChestKeys() const { return _chestKeys; }
  void SetChestKeys(int value);
  int ShieldBoosters() const { return _shieldBoosters; }
  void SetShieldBoosters(int value);
  int FeverBoosters() const { return _feverBoosters; }
  void SetFeverBoosters(int value);
  int MidasHandBoosters() const { return _midasHandBoosters; }
  void SetMidasHandBoosters(int value);
  int EventHeldBonusPoints() const { return _eventHeldBonusPoints; }
  void SetEventHeldBonusPoints(int value);
  int EventBonusPoints() const { return _eventBonusPoints; }
  void SetEventBonusPoints(int value);

  std::string Name() const override { return "wallet"; }
  bool IsEmpty() const override;
  void Merge(const WalletData& other);  // only an empty wallet takes the other's balances
  bool CloudWinsUnlessLocalChanged() const override { return true; }

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

 private:
  void Set(const char* key, int& balance, int value);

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
