/*
 * Supplies the gift prizes for the screens of a country. Initialize takes the content from
 * WorldV3EconomyController, chooses a picture for each prize, and then passes the result to the
 * fill screen with gifts and to the home screen. Draw picks a prize from one gift, and Fractions
 * gives the gifts' places while the feature is enabled.
 */
#include "game/world/country/CountryMilestonesController.h"

#include <algorithm>
#include <map>
#include <utility>

#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Expected.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesCountryFillScreen.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/state/WorldV3EconomyController.h"

namespace game {

RECORD_FIELDS(CountryMilestonesGiftPrizeModel, chance, prize)
RECORD_FIELDS(CountryMilestonesGiftContentModel, prizes)
RECORD_FIELDS(CountryMilestonesContentModel, gifts)

// ---- content ----

int CountryMilestonesGiftPrizeModel::DisplayedQuantity() const { return prize.GetQuantityCustom(5, 20).Quantity(); }

void CountryMilestonesContentModel::AssignSprites() {
  for (CountryMilestonesGiftContentModel& gift : gifts) gift.AssignSprites();
}

void CountryMilestonesGiftContentModel::AssignSprites() {
  // Prizes are ranked within their own currency, so a few gems are not compared with many coins.
  std::map<CurrencyTarnel, std::vector<CountryMilestonesGiftPrizeModel*>> groups;
  for (CountryMilestonesGiftPrizeModel& one : prizes) groups[one.prize.Currency()].push_back(&one);
  for (auto& [currency, group] : groups) {
    const auto& sprites =
        currency == CurrencyTarnel::Vortel_GEM ? ServiceLocator::gemsSprites : ServiceLocator::coinsSprites;
    // Without this check, sprites.size() - 1 would wrap around and the index below would be out of
    // range.
    if (sprites.empty()) continue;
    // Equal amounts are ordered by address, which is their order in `prizes`.
    std::ranges::sort(group, {}, [](const auto* one) { return std::pair(one->DisplayedQuantity(), one); });
    // Five prizes and three sprites give 0, 1, 2, 2, 2: the largest amounts share the last
    // picture.
    for (std::size_t i = 0; i < group.size(); ++i) group[i]->sprite = sprites[std::min(i, sprites.size() - 1)];
  }
}

const CountryMilestonesGiftPrizeModel& CountryMilestonesGiftContentModel::Draw(int at) const {
  int sum = 0;
  for (const CountryMilestonesGiftPrizeModel& one : prizes) {
    if (one.chance < 1) continue;
    sum += one.chance;
    if (sum >= at) return one;
  }
  // Static, because the returned reference must outlive this call.
  static const CountryMilestonesGiftPrizeModel nothing{.prize = {CurrencyTarnel::Vortel_COIN, 0}};
  return prizes.empty() ? nothing : GetRandom(prizes);
}

// ---- positions ----

bool CountryMilestonesController::IsActive() { return Config<CountryMilestonesConfig>().isEnabled; }

std::vector<float> CountryMilestonesController::Fractions() {
  if (!IsActive()) return {};
  if (Config<CountryMilestonesConfig>().useSingleGift) return {0.66f};
  return {0.33f, 0.66f};
}

void CountryMilestonesController::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  content_ = WorldV3EconomyController::GetPrizes();
  // The bubbles read the sprites from the content they receive, so this comes before it is passed
  // on.
  content_.AssignSprites();
  if (const auto world = Expected<WorldV3Controller>()) {
    if (const auto screen = world->countryFillScreenCountryMilestones) screen->SetPrizes(content_);
  }
  if (const auto home = Expected<WorldV3HomeController>()) home->SetPrizes(content_);
}

}  // namespace game
