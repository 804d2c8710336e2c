#include "game/meta/saga/race/RaceModeSagaMapManager.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/config/Config.h"
#include "game/config/RaceConfigs.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/saga/map/SagaMapView.h"
#include "game/meta/saga/race/RaceModeRaceProgressUI.h"

namespace game {

int RaceModeSagaMapManager::CurrentLevel() const {
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
}

void RaceModeSagaMapManager::OnStart() {
  RaceHost::OnStart();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!Config<KWZRaceModeRemoteConfig>().RaceMode || !scenes) return;
  scenes->sagaMapShowed.Add(this, &RaceModeSagaMapManager::StartSagaMapRaceLoop);
  scenes->sagaMapHided.Add(this, &RaceModeSagaMapManager::StopSagaMapRaceLoop);
  if (!scenes->IsAway()) StartSagaMapRaceLoop();
}

void RaceModeSagaMapManager::ShowOn(const Ref<RaceModeRaceProgressUI>& ui) {
  progressUI = ui;
  if (mapSessionActive_ && Race::IsInProgress() && !Race::IsOver()) RunRace();
}

void RaceModeSagaMapManager::StartSagaMapRaceLoop() {
  if (std::exchange(mapSessionActive_, true)) return;
  if (raceButton) raceButton->SetActive(CanOfferRace());
  if (!Race::IsInProgress() || Race::IsOver()) return;
  SetRacerDatasFromSave();
  RunRace();
}

void RaceModeSagaMapManager::StopSagaMapRaceLoop() {
  if (!std::exchange(mapSessionActive_, false)) return;
  stay_.Next();
  HoldRace();
  if (progressUI) progressUI->ForceHideRaceModeUI();
}

// The path shows where a race begins and ends.
void RaceModeSagaMapManager::OnOfferAnswered() {
  if (raceButton) raceButton->SetActive(false);
  if (sagaMapView) sagaMapView->RefreshLevelObjects(false);
}

}  // namespace game
