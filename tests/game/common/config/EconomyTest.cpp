#include <gtest/gtest.h>

#include "base/Log.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/WorldConfigs.h"

namespace game {
using enum CurrencyTarnel;

TEST(CurrencyValue, ConvertsAShareOfTheYieldIntoCoins) {
  const struct {
    int share, yield, coins;
  } cases[] = {{250, 37, 90}, {250, 2, 10}, {25, 40, 10}, {1000, 37, 370}};
  for (const auto& test : cases) {
    const ConfigOverride yield(WorldV3Config{.baseYield = test.yield});
    EXPECT_EQ(CurrencyValue(CO_Multiplier, test.share).Quantity(), test.coins) << test.share << " of " << test.yield;
  }

  {
    const ConfigOverride large(WorldV3Config{.baseYield = 1000});
    EXPECT_GT(CurrencyValue(CO_Multiplier, 2'000'000'000).Quantity(), 2'000'000'000);
    EXPECT_GT((CurrencyValue(CO, 2'000'000'000) * 3).Quantity(), 2'000'000'000);
  }
  const ConfigOverride yield(WorldV3Config{.baseYield = 30});
  const CurrencyValue coins = CurrencyValue(CO_Multiplier, 100).GetQuantityCustom(50, 100);
  EXPECT_EQ(base::ToJson(coins), R"({"c":"CO","q":100})");
  EXPECT_EQ(CurrencyValue(CO_Multiplier, 1).GetQuantityCustom(50, 100).q, 50);
  EXPECT_EQ(CurrencyValue(GE, 7).GetQuantityCustom(50, 100).q, 7);
}

TEST(CurrencyValue, AddsOnlyValuesOfTheSameCurrency) {
  EXPECT_EQ((CurrencyValue(GE, 2) + CurrencyValue(GE, 3) * 4).ToText(), "14<sprite name=GE>");
  EXPECT_THROW(CurrencyValue(GE, 2) + CurrencyValue(CO, 3), std::invalid_argument);
  const ConfigOverride yield(WorldV3Config{.baseYield = 500});
  const CurrencyValue hour(CO_Multiplier, 100);
  EXPECT_EQ((hour * 2).Quantity(), 1000);
  EXPECT_EQ((hour + hour * 2).Quantity(), 1500);
  CurrencyValue unknown;
  base::FromJson(R"({"c":"ge","q":1})", unknown);
  EXPECT_THROW(unknown.Currency(), std::invalid_argument);
}

TEST(EconomyConfig, ReadsItsJsonTextsAndLogsInvalidOnes) {
  EconomyConfig economy;
  economy.KillRewardsJson = R"({"entries":[{"c":"GE","q":5}]})";
  economy.Initialize();
  ASSERT_EQ(EconomyConfig::KillRewards.size(), 1u);
  EXPECT_EQ(EconomyConfig::KillRewards[0].Currency(), GE);
  EXPECT_EQ(EconomyConfig::PowerupsEconomy.StartingTerritoryUpgradeCosts[8].q, 200000);
  EXPECT_EQ(EconomyConfig::PowerupsEconomy.CanSkipCostWithRvThreshold, 2147483647);
  EXPECT_EQ(EconomyConfig::WorldV3Economy.UpgradeLevelCost.q, 125);
  ASSERT_EQ(EconomyConfig::EndlessRewardsConfig.Prizes.size(), 12u);
  ASSERT_EQ(EconomyConfig::EndlessRewardsConfig.Costs.size(), 12u);
  EXPECT_EQ(EconomyConfig::EndlessRewardsConfig.Prizes[10].entries[2].ToText(), "25<sprite name=SK>");

  economy.KillRewardsJson = "CO 5";
  const base::LogCapture log;
  economy.Initialize();
  EXPECT_TRUE(EconomyConfig::KillRewards.empty());
  EXPECT_TRUE(log.Has("KillRewardsJson is no JSON object: 'CO 5'"));
  EXPECT_EQ(EconomyConfig::ChestroomRewards.size(), 8u);
}

}  // namespace game
