/*
 * Places gifts along a country, draws a prize by chance and pays it. Claim passes a random number
 * and the table to Draw, then credits gems or coins and returns a copy of the prize for display.
 */
#include "game/meta/worldmap/CountryMilestonesController.h"

#include <algorithm>

#include "base/Random.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/kits/Table.h"
#include "game/master/data/Analytics.h"
#include "game/meta/worldmap/WorldV3EconomyController.h"

namespace game {

namespace {
struct PrizeTable {
  std::vector<CountryMilestonesPrize> Prizes;
  static const base::Record& Fields();
};
}  // namespace

RECORD_FIELDS(CountryMilestonesPrize, currencyType, chance, quantity)
RECORD_FIELDS(PrizeTable, Prizes)

bool CountryMilestonesController::IsActive() { return Config<CountryMilestonesConfig>().isEnabled; }

std::vector<float> CountryMilestonesController::Fractions() {
  if (!IsActive()) return {};
  if (Config<CountryMilestonesConfig>().useSingleGift) return {0.66f};
  return {0.33f, 0.66f};
}

const CountryMilestonesPrize& CountryMilestonesController::Draw(const std::vector<CountryMilestonesPrize>& prizes,
                                                                double at) {
  static const CountryMilestonesPrize nothing;
  const bool isAnyLikely = std::ranges::any_of(prizes, [](const auto& prize) { return prize.chance > 0; });
  // If no prize has a chance, all are equally likely: 0.5 among 3 gives 1.5, so index 1. The
  // remainder brings an `at` of 1 back to index 0.
  if (!prizes.empty() && !isAnyLikely)
    return prizes[static_cast<std::size_t>(at * static_cast<double>(prizes.size())) % prizes.size()];
  double left = 0;
  for (const CountryMilestonesPrize& prize : prizes) left += std::max(prize.chance, 0.0f);
  // Walks along the chances until this is used up. With chances 1 and 3 and `at` 0.5 it starts at
  // 2, is 1 after the first prize and -2 after the second, which wins.
  left *= at;
  const CountryMilestonesPrize* last = &nothing;
  for (const CountryMilestonesPrize& prize : prizes) {
    if (prize.chance <= 0) continue;
    last = &prize;
    left -= prize.chance;
    if (left < 0) break;
  }
  // When `at` is 1, or rounding leaves a rest, the last prize with a chance is taken. An empty
  // list gives the static empty prize, so the reference stays valid.
  return *last;
}

const std::vector<CountryMilestonesPrize>& CountryMilestonesController::Prizes() {
  static const PrizeTable& table = ReadTable<PrizeTable>("tables/gifts.json");
  return table.Prizes;
}

std::string CountryMilestonesController::PictureOf(const CountryMilestonesPrize& prize) {
  if (prize.IsGem()) return "icons/gem-stone";
  // Ranks by how many coin prizes are strictly smaller. Quantities 50, 100 and 200 get coin, bag
  // and chest; with 50, 50 and 100 the largest has two below it and gets the chest.
  const auto smaller = std::ranges::count_if(
      Prizes(), [&](const CountryMilestonesPrize& other) { return !other.IsGem() && other.quantity < prize.quantity; });
  return smaller == 0 ? "icons/coin" : smaller == 1 ? "icons/money-bag" : "icons/treasure-chest";
}

CountryMilestonesPrize CountryMilestonesController::Claim() {
  const CountryMilestonesPrize& prize = Draw(Prizes(), base::Random::Shared().Real());
  if (prize.IsGem()) {
    WorldV3EconomyController::AddGems(prize.quantity, TransactionPlacementID::MAP_GIFT_CLAIM);
  } else {
    WorldV3EconomyController::AddCoins(prize.quantity, TransactionPlacementID::MAP_GIFT_CLAIM);
  }
  return prize;
}

}  // namespace game
