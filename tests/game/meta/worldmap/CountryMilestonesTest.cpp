// Gifts on the way through a country.
#include <gtest/gtest.h>

#include "game/meta/worldmap/CountryMilestonesController.h"

namespace game {
namespace {

TEST(CountryMilestones, PrizesAreDrawnByTheirChances) {
  const std::vector<CountryMilestonesPrize> prizes = {
      {"COIN", 0, 1}, {"COIN", 0.5f, 2}, {"GEM", 0.25f, 3}, {"COIN", 0.25f, 4}, {"GEM", 0, 5}};
  const std::pair<double, int> cases[] = {{0, 2}, {0.49, 2}, {0.51, 3}, {0.74, 3}, {0.76, 4}, {0.9999, 4}, {1, 4}};
  for (const auto& [at, quantity] : cases) {
    EXPECT_EQ(CountryMilestonesController::Draw(prizes, at).quantity, quantity) << at;
  }
  EXPECT_EQ(CountryMilestonesController::Draw({}, 0.5).quantity, 0);
}

}  // namespace
}  // namespace game
