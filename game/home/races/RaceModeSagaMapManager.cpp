#include "game/home/races/RaceModeSagaMapManager.h"

#include "engine/platform/ForegroundSeconds.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/races/RaceModePopupEnd.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

int RaceModeSagaMapManager::CurrentLevel() const {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
}

void RaceModeSagaMapManager::OnStart() {
  if (!Config<KWZRaceModeRemoteConfig>().RaceMode) return Object().SetActive(false);
  RaceHost::OnStart();
  const Ref<SceneLoader> scenes = Expected<SceneLoader>();
  if (!scenes) return;
  scenes->OnSagaMapActiveChanged.Add(this, [this](bool isShown) {
    if (isShown) ShowRace();
  });
  scenes->sagaMapShowed.Add(this, &RaceModeSagaMapManager::StartSagaMapRaceLoop);
  scenes->sagaMapHided.Add(this, &RaceModeSagaMapManager::StopSagaMapRaceLoop);
  if (!scenes->IsAway()) StartSagaMapRaceLoop();
}

static bool IsThereRace() {
  return Config<KWZRaceModeRemoteConfig>().RaceMode && Race::IsInProgress() && !Race::IsOver();
}
static bool CanRaceGoOn() { return IsThereRace() && !Race::IsTooOld(); }

void RaceModeSagaMapManager::ShowOn(const Ref<RaceModeRaceProgressUI>& ui) {
  progressUI = ui;
  ShowRace();
  if (mapSessionActive_ && CanRaceGoOn()) RunRace();
}

bool RaceModeSagaMapManager::TakeRace() {
  if (mapSessionActive_) return false;
  if (raceButton) raceButton->SetActive(CanOfferRace());
  if (!CanRaceGoOn()) return false;
  SetRacerDatasFromSave();
  return true;
}

// Shows the current state while the map still appears.
void RaceModeSagaMapManager::ShowRace() {
  if (TakeRace() && progressUI) progressUI->SetupProgressUI(*this);
}

void RaceModeSagaMapManager::StartSagaMapRaceLoop() {
  const bool runs = TakeRace();
  mapSessionActive_ = true;
  if (runs) RunRace();
  WatchTime();
}

void RaceModeSagaMapManager::StopSagaMapRaceLoop() {
  if (progressUI) progressUI->HideWithScreen();
  if (!std::exchange(mapSessionActive_, false)) return;
  stay_.Next();
  watch_.Stop();
  HoldRace();
}

void RaceModeSagaMapManager::WatchTime() {
  watch_.Stop();
  watch_ = StartRoutine(TellWhenTimeIsOver());
}

// Ends with the race. The player is told at once, or as soon as popups can open.
Routine RaceModeSagaMapManager::TellWhenTimeIsOver() {
  while (IsThereRace() || Race::HasTimedOut()) {
    if (IsThereRace() && Race::IsTooOld()) GiveUpOldRace();
    const bool canTell = ChestRoadManager::IsPlayerAtHome() && !SceneLoader::IsLoadingScreenShown();
    if (canTell && Race::HasTimedOut() && !IsShown(noPodiumPopup, endPopupNoPodium)) {
      SetRacerDatasFromSave();
      ShowEndPopup();
    }
    co_await ForegroundSeconds(1);
  }
}

void RaceModeSagaMapManager::GiveUpOldRace() {
  LogInfo("Race too old, skipping.");
  HoldRace();
  if (progressUI) progressUI->ForceHideRaceModeUI();
  SetRacerDatasFromSave();
  race.GiveUp(CurrentLevel());
}

// Also updates the path, which shows where a race begins and ends.
void RaceModeSagaMapManager::OnRaceChanged() {
  WatchTime();
  if (raceButton) raceButton->SetActive(CanOfferRace());
  if (sagaMapView) sagaMapView->RefreshLevelObjects(false);
}

// The player has only looked at the race, and can still begin it. The offer does not open by itself before the next
// level, since the player has just seen it.
void RaceModeSagaMapManager::OnOfferClosed() { LevelBreak::Note(LevelBreak::Screen::Race); }

}  // namespace game
