#include "game/meta/worldmap/WorldV3HomeView.h"

#include <algorithm>
#include <optional>

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/worldmap/CountryMilestonesController.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/texts/LocalizationManager.h"

namespace game {

// At the end of the colour, but beside the gifts, which hang over the coast. None where it is too narrow for both.
static std::optional<float> BallPlace(float progress, float landWidth) {
  constexpr float room = 112, farthest = 0.22f, step = 0.01f;
  const std::vector<float> gifts = CountryMilestonesController::Fractions();
  const auto isFree = [&](float place) {
    const auto covers = [&](float gift) { return std::abs(place - gift) * landWidth < room; };
    return place >= 0 && place <= 0.97f && std::ranges::none_of(gifts, covers);
  };
  for (float way = 0; way < farthest; way += step) {
    for (const float place : {progress - way, progress + way}) {
      if (isFree(place)) return place;
    }
  }
  return {};
}

void WorldV3HomeView::UpdateView(const WorldV3CountryModel& country, float progress) {
  if (const auto shapes = CountryShapesController::Instance()) shapes->RebuildCountryShape(country);
  countryFillView->SetValue(progress);
  countryFillView->SetMilestonePositions();
  countryFillView->SetMilestonesClaimedUntil(progress);
  const std::optional<float> ball = BallPlace(progress, countryFillView->LandWidth());
  playerAvatar->Object().SetActive(ball.has_value());
  if (ball) playerAvatar->SetPosition(countryFillView->PlaceAt(*ball));
  percentage->Area().SetPosition(countryFillView->NumberPlace());
  flag->SetSprite(country.Flag());
  title->SetText(LocalizationManager::Capitals(country.Title()));
  percentage->SetText(std::to_string(RoundToInt(progress * 100.0)) + "%");
}

void WorldV3HomeView::SetPrizesEnabled(bool isEnabled) { countryFillView->SetMilestonesEnabled(isEnabled); }

}  // namespace game
