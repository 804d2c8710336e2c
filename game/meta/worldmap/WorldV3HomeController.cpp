#include "game/meta/worldmap/WorldV3HomeController.h"

#include "engine/scene/GameObject.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3HomeView.h"

namespace game {

void WorldV3HomeController::SetHomeVisibility(bool isVisible) {
  if (homeView) homeView->Object().SetActive(isVisible);
}

bool WorldV3HomeController::IsHomeVisible() const { return homeView && homeView->Object().IsActiveInScene(); }

void WorldV3HomeController::UpdateHome() {
  const auto world = WorldV3Controller::Instance();
  const WorldV3CountryModel* const country = world ? world->CurrentPlayerFillingCountry() : nullptr;
  if (!country || !homeView) return;
  homeView->UpdateView(*country, world->IsInWorldCompletedMode() ? 1 : world->CurrentPlayerFillingProgress());
}

}  // namespace game
