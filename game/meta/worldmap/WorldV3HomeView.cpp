#include "game/meta/worldmap/WorldV3HomeView.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/WorldMapController.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/ui/LocalizationManager.h"

namespace game {

void WorldV3HomeView::OnCreated() {
  play->Clicked.Add(this, [] {
    const auto scenes = SceneLoader::Instance();
    if (!scenes) return;
    scenes->UnSelectBonusLevel();
    scenes->AutoLoadCurrentLevel();
  });
  world->Clicked.Add(this, [] {
    if (const auto map = WorldMapController::Instance()) map->ShowWorldMapView();
  });
}

void WorldV3HomeView::UpdateView(const WorldV3CountryModel& country, float progress) {
  if (const auto shapes = CountryShapesController::Instance()) shapes->RebuildCountryShape(country);
  countryFillView->SetValue(progress);
  flag->SetSprite(country.Flag());
  title->SetText(LocalizationManager::Capitals(country.Title()));
  percentage->SetText(std::to_string(RoundToInt(progress * 100.0)) + "%");
  const int next = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) + 1;
  level->SetText(LocalizationManager::GetString("LEVEL", std::to_string(next)));
  world->Object().SetActive(static_cast<bool>(WorldV3MapController::Instance()));
}

}  // namespace game
