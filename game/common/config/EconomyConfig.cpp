/*
 * Supplies the built-in prices and prizes and unpacks those that the tuning carries as JSON texts.
 * The constructor builds typed defaults and stores them as JSON, so a tuning value can replace
 * each text as a whole. Initialize parses the texts into static members, which all instances
 * share. Until it has run, and after a text has changed, the statics do not reflect the texts.
 */
#include "game/common/config/EconomyConfig.h"

#include "base/Log.h"

namespace game {
using enum CurrencyTarnel;

// The members ending in Json are plain strings to the record: their content is parsed only by
// Initialize. The static results are not listed, so they are not part of the saved record.
RECORD_FIELDS(PowerupsEconomyConfig, FeverUpgradeCosts, DefenseUpgradeCosts, EagleEyeUpgradeCosts, LivesUpgradeCosts,
              StartingTerritoryUpgradeCosts, CanSkipCostWithRvThreshold)
RECORD_FIELDS(WorldV3EconomyConfig, UpgradeBaseCost, UpgradeLevelCost, UpgradeCountryCost)
RECORD_FIELDS(EndlessRewardsEconomyConfig, Prizes, Costs)
RECORD_FIELDS(EconomyConfig, GameplayRewardMultiplierJson, GameplayGemsSpawnInternal, KillRewardsJson,
              ChestroomRewardsJson, PowerupsEconomyJson, WorldV3EconomyJson, SkinShopV2CoinBasePrice,
              SkinShopV2CoinIncrementPrice, SkinShopV2GemPrice, TeamBattleCoinsPrize, TeamBattleGemsPrize,
              TeamBattleContainsSkin, GoldenShieldGemsCost, EndlessRewardsEconomyJson,
              seasonalEventMilestoneCollectibleRequirements, seasonalEventPrizesMilestone1,
              seasonalEventPrizesMilestone2, seasonalEventPrizesMilestone3, seasonalEventPrizesMilestone4,
              fallWinterEventMilestoneCollectibleRequirements, fallWinterEventPrizesMilestone1,
              fallWinterEventPrizesMilestone2, fallWinterEventPrizesMilestone3, KillToWinCoins, KillToWinGems,
              KillToWinSkins)

static std::vector<CurrencyValue> Coins(std::initializer_list<int> amounts) {
  std::vector<CurrencyValue> values;
  for (const int amount : amounts) values.emplace_back(CO, amount);
  return values;
}

// Lives have four costs and the other upgrades nine, so an index that is valid for one list may be
// past the end of another.
static PowerupsEconomyConfig Powerups() {
  PowerupsEconomyConfig powerups;
  powerups.FeverUpgradeCosts = Coins({200, 300, 450, 675, 1000, 1500, 2200, 3400, 5000});
  powerups.DefenseUpgradeCosts = Coins({100, 150, 225, 350, 500, 750, 1150, 1700, 2500});
  powerups.EagleEyeUpgradeCosts = Coins({50, 75, 125, 175, 250, 400, 550, 850, 1200});
  powerups.LivesUpgradeCosts = Coins({500, 5000, 5000, 50000});
  powerups.StartingTerritoryUpgradeCosts = Coins({1000, 2000, 5000, 10000, 15000, 25000, 50000, 100000, 200000});
  return powerups;
}

static EndlessRewardsEconomyConfig EndlessRewards() {
  EndlessRewardsEconomyConfig rewards;
  // Adds to both lists at once, which keeps Costs[i] and Prizes[i] together. For example, index 4
  // costs 1000 CO and gives 10 GE and 1 SKIN_COMMON_TOKEN.
  const auto add = [&](CurrencyValue cost, std::vector<CurrencyValue> prize) {
    rewards.Costs.push_back(std::move(cost));
    rewards.Prizes.push_back({std::move(prize)});
  };
  add({FREE, 1}, {{CO, 50}});
  add({FREE, 1}, {{GE, 3}});
  add({RV, 1}, {{GE, 5}, {CO, 200}});
  add({FREE, 1}, {{CO, 100}});
  add({CO, 1000}, {{GE, 10}, {SKIN_COMMON_TOKEN, 1}});
  add({IAP, 0}, {{GE, 20}, {CO, 2000}, {SK, 3}});
  add({FREE, 1}, {{GE, 25}, {CO, 1000}});
  add({RV, 1}, {{GE, 50}, {CO, 1500}, {SKIN_COMMON_TOKEN, 1}});
  add({FREE, 1}, {{GE, 25}, {CO, 1000}});
  add({CO, 5000}, {{GE, 100}});
  add({IAP, 1}, {{GE, 450}, {CO, 7500}, {SK, 25}});
  add({FREE, 1}, {{GE, 50}, {SK, 50}, {SKIN_COMMON_TOKEN, 1}});
  return rewards;
}

// Writing the defaults with ToJson uses the same field lists as parsing them, so renaming a field
// changes both sides together. A text that was stored under the old name does not follow.
EconomyConfig::EconomyConfig()
    : GameplayRewardMultiplierJson(base::ToJson(CurrencyValue(CO, 10))),
      KillRewardsJson(base::ToJson(CurrencyValueArray{Coins({10, 15, 25, 30})})),
      ChestroomRewardsJson(base::ToJson(
          CurrencyValueArray{{{CO, 50}, {CO, 50}, {CO, 50}, {CO, 75}, {CO, 75}, {CO, 150}, {GE, 3}, {GE, 6}}})),
      PowerupsEconomyJson(base::ToJson(Powerups())),
      WorldV3EconomyJson(base::ToJson(WorldV3EconomyConfig{{CO, 50}, {CO, 125}, {CO, 75}})),
      EndlessRewardsEconomyJson(base::ToJson(EndlessRewards())) {}

// `field` serves only the log message. A text that cannot be parsed is logged and does not stop
// Initialize from reading the next one.
template <class T>
static T Parse(const char* field, const std::string& json) {
  T value;
  if (!base::FromJson(json, value)) base::LogError("[EconomyConfig] {} is no JSON object: '{}'", field, json);
  return value;
}

// Can be const, and so be called on the record that Config returns, because it changes only static
// members. Each call replaces the lists, so do not keep references to their elements across calls.
void EconomyConfig::Initialize() const {
  GameplayRewardMultiplier = Parse<CurrencyValue>("GameplayRewardMultiplierJson", GameplayRewardMultiplierJson);
  GameplayGemsSpawn = GameplayGemsSpawnInternal;
  KillRewards = Parse<CurrencyValueArray>("KillRewardsJson", KillRewardsJson).entries;
  ChestroomRewards = Parse<CurrencyValueArray>("ChestroomRewardsJson", ChestroomRewardsJson).entries;
  PowerupsEconomy = Parse<PowerupsEconomyConfig>("PowerupsEconomyJson", PowerupsEconomyJson);
  WorldV3Economy = Parse<WorldV3EconomyConfig>("WorldV3EconomyJson", WorldV3EconomyJson);
  EndlessRewardsConfig = Parse<EndlessRewardsEconomyConfig>("EndlessRewardsEconomyJson", EndlessRewardsEconomyJson);
}

}  // namespace game
