#include "game/world/WorldMapLink.h"

#include "game/common/helpers/Expected.h"
#include "game/world/WorldMapController.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/FillPoints.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/quests/WorldV3QuestController.h"

namespace game {

void WorldMapLink::OnCreated() {
  const auto world = WorldV3Controller::Instance();
  if (world) world->OnAnimationComplete.Add(this, [this] { OnAnimationComplete.Raise(); });
}

// ---- the home screen ----

void WorldMapLink::ShowHome() {
  const auto map = WorldMapController::Instance();
  if (!map) return;
  map->ShowMainView();
  if (map->GetMainViewProgress() < 1) map->ShowUI();
}
bool WorldMapLink::IsHomeVisible() const {
  const auto home = WorldV3HomeController::Instance();
  return home && home->IsHomeVisible();
}
void WorldMapLink::TakeInForgottenWin() {
  if (const auto map = Expected<WorldMapController>()) map->TakeInForgottenWin();
}
void WorldMapLink::LeaveLevel() {
  if (const auto map = Expected<WorldMapController>()) map->LeaveLevel();
}
void WorldMapLink::SetMainViewProgress(float percentage) {
  if (const auto map = Expected<WorldMapController>()) map->SetMainViewProgress(percentage);
}
void WorldMapLink::ShowWorldMapView() {
  if (const auto map = Expected<WorldMapController>()) map->ShowWorldMapView();
}
bool WorldMapLink::IsWorldMap() const {
  const auto map = WorldMapController::Instance();
  return map && map->IsWorldMap();
}

// ---- in a level ----

std::optional<IWorldMap::PlayedCountry> WorldMapLink::CountryOfLevel() const {
  const auto world = WorldV3Controller::Instance();
  const WorldV3CountryModel* const country = world ? world->CurrentPlayerPlayingCountry() : nullptr;
  if (!country) return {};
  return PlayedCountry{country->Continent ? country->Continent->id : "", country->name,
                       world->CurrentPlayerFillingProgress()};
}
float WorldMapLink::GetActualProgress(float percentage) const { return FillPoints::GetActualProgress(percentage); }
void WorldMapLink::StoreLoss(float percentage) { WorldMapController::StoreLoss(percentage); }
void WorldMapLink::LevelWon() { WorldMapController::StoreWin(); }
bool WorldMapLink::IsQuestBeingPlayedNow() const {
  const auto quests = WorldV3QuestController::Instance();
  return quests && quests->IsQuestBeingPlayedNow();
}
bool WorldMapLink::IsQuestCompleted() const {
  const auto quests = WorldV3QuestController::Instance();
  return quests && quests->IsQuestCompleted();
}
void WorldMapLink::LeaveQuestIfExpired() {
  if (const auto quests = Expected<WorldV3QuestController>()) quests->LeaveIfExpired();
}

}  // namespace game
