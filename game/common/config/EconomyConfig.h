#pragma once
#include <limits>
#include <string>
#include <vector>

#include "game/common/config/CurrencyValue.h"

namespace game {

struct PowerupsEconomyConfig {
  std::vector<CurrencyValue> FeverUpgradeCosts;
  std::vector<CurrencyValue> DefenseUpgradeCosts;
  std::vector<CurrencyValue> EagleEyeUpgradeCosts;
  std::vector<CurrencyValue> LivesUpgradeCosts;
  std::vector<CurrencyValue> StartingTerritoryUpgradeCosts;
  int CanSkipCostWithRvThreshold = std::numeric_limits<int>::max();
  static const base::Record& Fields();
};

struct WorldV3EconomyConfig {
  CurrencyValue UpgradeBaseCost;
  CurrencyValue UpgradeLevelCost;
  CurrencyValue UpgradeCountryCost;
  static const base::Record& Fields();
};

struct EndlessRewardsEconomyConfig {
  std::vector<CurrencyValueArray> Prizes;
  std::vector<CurrencyValue> Costs;  // one for each entry of Prizes
  static const base::Record& Fields();
};

// Prices and prizes from the tuning. The game uses only the price of the golden shield: all others are in
// assets/tables/. Call Initialize to read the values that are JSON texts.
struct EconomyConfig {
  EconomyConfig();

  std::string GameplayRewardMultiplierJson;  // a CurrencyValue
  int GameplayGemsSpawnInternal = 2;
  std::string KillRewardsJson;       // a CurrencyValueArray
  std::string ChestroomRewardsJson;  // a CurrencyValueArray
  std::string PowerupsEconomyJson;
  std::string WorldV3EconomyJson;
  int SkinShopV2CoinBasePrice = 100;
  int SkinShopV2CoinIncrementPrice = 150;
  int SkinShopV2GemPrice = 99;
  int TeamBattleCoinsPrize = 500;
  int TeamBattleGemsPrize = 25;
  bool TeamBattleContainsSkin = true;
  int GoldenShieldGemsCost = 200;
  std::string EndlessRewardsEconomyJson;
  std::vector<int> seasonalEventMilestoneCollectibleRequirements = {5, 25, 75, 200};
  std::vector<std::string> seasonalEventPrizesMilestone1 = {"coins:1"};
  std::vector<std::string> seasonalEventPrizesMilestone2 = {"coins:1.25", "gems:10"};
  std::vector<std::string> seasonalEventPrizesMilestone3 = {"coins:1.5", "gems:25"};
  std::vector<std::string> seasonalEventPrizesMilestone4 = {"coins:4", "gems:250", "skin:common"};
  std::vector<int> fallWinterEventMilestoneCollectibleRequirements = {5, 25, 75};
  std::vector<std::string> fallWinterEventPrizesMilestone1 = {"coins:1"};
  std::vector<std::string> fallWinterEventPrizesMilestone2 = {"coins:1.25", "gems:10"};
  std::vector<std::string> fallWinterEventPrizesMilestone3 = {"coins:1.5", "gems:25", "skin:date"};
  std::vector<float> KillToWinCoins = {2, 1.5f, 1};
  std::vector<int> KillToWinGems = {10, 5, 0};
  std::vector<int> KillToWinSkins = {0, 0, 0};

  // Reads the JSON texts into the following values. They are empty before.
  void Initialize() const;
  inline static CurrencyValue GameplayRewardMultiplier;
  inline static int GameplayGemsSpawn = 0;
  inline static std::vector<CurrencyValue> KillRewards;
  inline static std::vector<CurrencyValue> ChestroomRewards;
  inline static PowerupsEconomyConfig PowerupsEconomy;
  inline static WorldV3EconomyConfig WorldV3Economy;
  inline static EndlessRewardsEconomyConfig EndlessRewardsConfig;

  static const base::Record& Fields();
};

}  // namespace game
