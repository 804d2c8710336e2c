#include "game/meta/worldmap/WorldV3HomeView.h"

#include <algorithm>

#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/worldmap/CountryMilestonesController.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/ui/LocalizationManager.h"

namespace game {

// At the end of the colour, but beside the gifts, which hang over the coast.
static float BallPlace(float progress) {
  constexpr float room = 0.13f;
  for (const float gift : CountryMilestonesController::Fractions()) {
    if (std::abs(progress - gift) < room) return progress < gift ? gift - room : gift + room;
  }
  return std::clamp(progress, 0.05f, 0.95f);
}

void WorldV3HomeView::UpdateView(const WorldV3CountryModel& country, float progress) {
  if (const auto shapes = CountryShapesController::Instance()) shapes->RebuildCountryShape(country);
  countryFillView->SetValue(progress);
  countryFillView->SetMilestonePositions();
  countryFillView->SetMilestonesClaimedUntil(progress);
  _playerAvatar->SetPosition(countryFillView->PlaceAt(BallPlace(progress)));
  percentage->Area().SetPosition(countryFillView->NumberPlace());
  flag->SetSprite(country.Flag());
  title->SetText(LocalizationManager::Capitals(country.Title()));
  percentage->SetText(std::to_string(RoundToInt(progress * 100.0)) + "%");
}

void WorldV3HomeView::SetPrizesEnabled(bool isEnabled) { countryFillView->SetMilestonesEnabled(isEnabled); }

}  // namespace game
