// Gifts within a country.
#include <gtest/gtest.h>

#include "game/common/config/WorldConfigs.h"
#include "game/world/ServiceLocator.h"
#include "game/world/country/CountryMilestonesController.h"
#include "game/world/state/WorldV3EconomyController.h"

namespace game {
namespace {
using enum CurrencyTarnel;

TEST(CountryMilestones, PrizesAreDrawnByTheirChances) {
  const CountryMilestonesGiftContentModel gift{
      {{0, {Vortel_COIN, 1}}, {50, {Vortel_COIN, 2}}, {30, {Vortel_GEM, 3}}, {20, {Vortel_COIN, 4}}}};
  const std::pair<int, int> cases[] = {{0, 2}, {50, 2}, {51, 3}, {80, 3}, {81, 4}, {99, 4}};
  for (const auto& [at, quantity] : cases) EXPECT_EQ(gift.Draw(at).prize.q, quantity) << at;
  const CountryMilestonesGiftContentModel unlikely{{{0, {Vortel_COIN, 7}}}};
  EXPECT_EQ(unlikely.Draw(0).prize.q, 7);
  EXPECT_EQ(CountryMilestonesGiftContentModel().Draw(0).DisplayedQuantity(), 0);
}

TEST(CountryMilestones, LargerPrizesHaveRicherPictures) {
  CountryMilestonesGiftContentModel gift{
      {{1, {Vortel_COIN, 5}}, {1, {Vortel_COIN, 50}}, {1, {Vortel_GEM, 9}}, {1, {Vortel_COIN, 20}}}};
  const auto coins = std::exchange(ServiceLocator::coinsSprites, {"coin", "bag"});
  gift.AssignSprites();
  ServiceLocator::coinsSprites = coins;
  std::vector<std::string> sprites;
  for (const auto& one : gift.prizes) sprites.push_back(one.sprite);
  EXPECT_EQ(sprites, (std::vector<std::string>{"coin", "bag", ServiceLocator::gemsSprites.front(), "bag"}));
}

TEST(CountryMilestones, ThePrizesOfTheTuningCanBeRead) {
  CountryMilestonesContentModel content;
  ASSERT_TRUE(FromJson(CountryMilestonesConfig().contentJson, content));
  ASSERT_EQ(content.gifts.size(), 2u);
  content.AssignSprites();
  const CountryMilestonesGiftPrizeModel& most = content.gifts[1].prizes.at(4);
  EXPECT_EQ(most.chance, 15);
  EXPECT_EQ(most.DisplayedQuantity(), 15);  // 75 % of an hour
  EXPECT_EQ(most.sprite, ServiceLocator::coinsSprites.back());
}

TEST(CountryMilestones, BothGiftsHaveThePrizesOfTheTable) {
  const CountryMilestonesContentModel& content = WorldV3EconomyController::GetPrizes();
  ASSERT_EQ(content.gifts.size(), 2u);
  int chances = 0, gems = 0;
  for (const auto& one : content.gifts[1].prizes) {
    chances += one.chance;
    gems += one.IsGem() ? 1 : 0;
  }
  EXPECT_EQ(chances, 100);
  EXPECT_EQ(gems, 3);
}

}  // namespace
}  // namespace game
