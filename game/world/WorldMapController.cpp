#include "game/world/WorldMapController.h"

#include <algorithm>
#include <cmath>

#include "base/Maths.h"
#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/LevelManager.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/FillPoints.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3UsaStatesAsCountriesController.h"

namespace game {

static void SetPanel(const char* panel, bool isOpen) {
  GSEvents::World().TriggerEvent("UI", isOpen ? "OPEN" : "CLOSE", panel);
}

// ---- queries ----

int WorldMapController::GetCompletedCountryCount() {
  const auto world = WorldV3SimulationController::Instance();
  return world ? static_cast<int>(world->LocalPlayer().countries.size()) : 0;
}
// All won levels fill the country, except the level that unlocks the world map.
void WorldMapController::StoreWin() {
  const bool hasLedHere = LevelManager::IsOnPath() && IWorldMap::IsAtFirstLevel();
  if (!IWorldMap::IsReached() || hasLedHere) return;
  const auto quests = WorldV3QuestController::Instance();
  WorldV3PersistenceController stored;
  if (quests && quests->IsQuestBeingPlayedNow()) return stored.SetIsQuestWinWaiting(true);
  stored.SetWinsWaiting(stored.WinsWaiting() + 1);
}
void WorldMapController::StoreLoss(float percentage) {
  const auto quests = WorldV3QuestController::Instance();
  const bool isForCountry = IWorldMap::IsReached() && !(quests && quests->IsQuestBeingPlayedNow());
  WorldV3PersistenceController().SetLossWaiting(isForCountry ? percentage : 0);
}
float WorldMapController::GetMainViewProgress() const {
  const auto world = WorldV3Controller::Instance();
  return world ? world->CurrentPlayerFillingProgress() : 0;
}

// ---- screens ----

void WorldMapController::OnCreated() {
  const auto world = WorldV3Controller::Instance();
  if (!world) return;
  world->OnAnimationStart.Add(this, &WorldMapController::OnAnimationStart);
  world->OnAnimationComplete.Add(this, &WorldMapController::OnAnimationComplete);
  world->Open.Add(this, [this](bool isOpen, const WorldV3WorldOpenModel& model) {
    isWorldMap_ = isOpen && !model.IsChoice();  // a choice cannot be closed
    if (isOpen) LeaveHome();
  });
}
void WorldMapController::LeaveHome() {
  if (const auto home = Expected<WorldV3HomeController>()) home->SetHomeVisibility(false);
  OnAnimationStart();
}
void WorldMapController::OnAnimationStart() {
  if (const auto bar = Expected<NavBarManager>()) bar->HideNavBar();
  HideUI();
}
void WorldMapController::OnAnimationComplete() {
  if (const auto bar = Expected<NavBarManager>()) bar->ShowNavBar();
  ShowMainView();
  if (GetMainViewProgress() < 1) ShowUI();
}

void WorldMapController::ShowUI() {
  SetPanel("PanelWorldMap", true);
  if (const auto ads = Expected<VortelAdsManager>()) ads->SetSagaMapBanner(true);  // on the home screen, as on the map
}
void WorldMapController::HideUI() {
  SetPanel("PanelWorldMap", false);
  if (const auto ads = Expected<VortelAdsManager>()) ads->HideBanner();  // it would cover the content below
}
void WorldMapController::ShowWMUI() { SetPanel("PanelWorldMapDetail", true); }
void WorldMapController::HideWMUI() { SetPanel("PanelWorldMapDetail", false); }

void WorldMapController::HideAll() {
  if (homeCamera) homeCamera->SetActive(IWorldMap::IsReached());
  if (const auto home = Expected<WorldV3HomeController>()) home->SetHomeVisibility(false);
  if (const auto world = Expected<WorldV3Controller>()) {
    world->Initialize();
    world->CloseWorld();
    world->SetBGVisibility(false);
  }
  if (const auto scenes = Expected<SceneLoader>(); scenes && scenes->sagaMapParent) {
    scenes->sagaMapParent->SetActive(false);
  }
  HideUI();
  HideWMUI();
}

void WorldMapController::ShowMainView() {
  HideAll();
  const auto world = WorldV3Controller::Instance();
  if (!world) return;
  world->SetBGVisibility(true);
  if (GetMainViewProgress() >= 1) {
    ServiceLocator::LastCompletedPercent = 0;
    return world->OnGameEnd();
  }
  if (const auto states = Expected<WorldV3UsaStatesAsCountriesController>()) states->TryDetermineAccurateRegion();
  if (const auto home = Expected<WorldV3HomeController>()) {
    home->SetHomeVisibility(true);
    home->UpdateHome();
  }
}

void WorldMapController::TakeInForgottenWin() {
  WorldV3PersistenceController stored;
  const bool isWinWaiting = stored.WinsWaiting() > 0 || stored.IsQuestWinWaiting();
  const float lost = stored.LossWaiting();
  if ((!isWinWaiting && lost <= 0) || GetMainViewProgress() >= 1) return;
  const auto quests = WorldV3QuestController::Instance();
  if (quests && stored.IsQuestWinWaiting()) {
    const WorldV3ActiveQuestModel* const quest = quests->GetCurrentQuest();
    const bool isCountryThere = quest && quest->country && quest->country->IsActive();
    quests->SetQuestBeingPlayedNow(isCountryThere);
    if (!isCountryThere) stored.SetWinsWaiting(stored.WinsWaiting() + 1);  // the win fills the country at home
  }
  const bool isLoss = lost > 0 && !stored.IsQuestWinWaiting();
  SetMainViewProgress(isLoss ? lost : 100);  // a loss also takes in the waiting wins
}

void WorldMapController::LeaveLevel() {
  const auto quests = WorldV3QuestController::Instance();
  if (quests && !WorldV3PersistenceController().IsQuestWinWaiting()) quests->SetQuestBeingPlayedNow(false);
}

// What a level and the waiting wins add to the country, in hundredths of it.
float WorldMapController::TakePoints(float percentage) {
  const bool isWon = percentage >= 100;
  const float ofWin = FillPoints::GetActualProgress(100),
              ofLoss = isWon ? 0 : FillPoints::GetActualProgress(percentage);
  if (ofWin <= 0) return ofLoss;
  WorldV3PersistenceController stored;
  // WinsWaiting is 0 if a tester has come home without playing a level.
  const int wins = std::max(stored.WinsWaiting(), isWon ? 1 : 0);
  const float missing = static_cast<float>(RoundToInt((1 - GetMainViewProgress()) * 100)) - ofLoss;
  const int needed = std::clamp(static_cast<int>(std::ceil(missing / ofWin)), 0, wins);
  stored.SetWinsWaiting(wins - needed);
  return ofLoss + static_cast<float>(needed) * ofWin;
}

void WorldMapController::SetMainViewProgress(float percentage) {
  WorldV3PersistenceController stored;
  stored.SetIsQuestWinWaiting(false);
  stored.SetLossWaiting(0);
  const auto world = WorldV3Controller::Instance();
  if (!WorldV3Controller::IsActive() || world->IsInWorldCompletedMode()) {
    stored.SetWinsWaiting(0);
    ShowMainView();
    return ShowUI();
  }
  HideAll();
  ShowWMUI();
  world->SetBGVisibility(true);
  const auto quests = WorldV3QuestController::Instance();
  const bool isWon = percentage >= 100;  // the win may be from an earlier session
  const bool isQuest = quests && quests->IsQuestBeingPlayedNow();
  if (isWon && isQuest) quests->SetQuestCompleted();
  ServiceLocator::LastCompletedPercent = isQuest ? FillPoints::GetActualProgress(percentage) : TakePoints(percentage);
  world->OnGameEnd(!isWon);
}

void WorldMapController::ShowWorldMapView() {
  if (isWorldMap_) return;
  HideAll();
  if (const auto world = Expected<WorldV3Controller>()) {
    world->SetBGVisibility(true);
    world->OnFooterMenuClicked();
  }
  ShowWMUI();
}

void WorldMapController::OnFrame() {
  if (!isWorldMap_ || !PopupManager::LeavesBackKey() || !Input::TakeBackPress()) return;
  if (const auto map = Expected<WorldV3MapController>()) map->GoBack();
}

void WorldMapController::ShowSagaMap() {
  const auto scenes = SceneLoader::Instance();
  if (!scenes) return;
  if (scenes->sagaMapParent) scenes->sagaMapParent->SetActive(true);
  if (scenes->sagaMapView) scenes->sagaMapView->SelectLastPossibleLevel();
}

}  // namespace game
