#include "game/home/races/RaceModeManager.h"

#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/races/RaceModeRaceProgressUI.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"

namespace game {

int RaceModeManager::CurrentLevel() const { return Base::currentLevel(); }

// ---- level changes ----

void RaceModeManager::OnStart() {
  RaceHost::OnStart();
  if (const Ref<GameManager> game = Expected<GameManager>()) {
    game->onLevelFail.Add(this, &RaceModeManager::HoldRace);
  }
  if (const Ref<ReviveManager> revive = Expected<ReviveManager>()) {
    revive->OnRevive.Add(this, &RaceModeManager::GoOnAfterRevive);
  }
  SceneLoader::ChangeBegins.Add(this, &RaceModeManager::SuspendForLevelTransition);
  MissionsTab::OnMissionTabStatusChanged.Add(this, &RaceModeManager::OnMissionTabStatusChanged);
  PrepareForNewLevel();
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void RaceModeManager::SuspendForLevelTransition() {
  isInLevel_ = false;
  stay_.Next();
  HoldRace();
  for (const char* id : {startPopup, podiumPopup, noPodiumPopup}) {
    if (const auto popup = ScenePopupBindings::HandleFor(*this, id)) popup->Cancel();
  }
  HideStartPopup(false);
  HideResults(false);
  if (progressUI) progressUI->ForceHideRaceModeUI();
}

void RaceModeManager::PrepareForNewLevel() {
  SuspendForLevelTransition();
  levelWinHandled_ = lockPopup_ = false;
}

// If races are disabled, no race begins. A running race waits, and a won prize is kept.
static bool AreThereRaces() { return Config<KWZRaceModeRemoteConfig>().RaceMode; }

void RaceModeManager::CompleteLevelPreparation() {
  if (std::exchange(isInLevel_, true)) return;
  if (AreThereRaces() || Race::IsOver()) CheckForRace();
}

void RaceModeManager::CheckForRace() {
  if (Race::IsOver()) {
    SetRacerDatasFromSave();
    ShowEndPopup();
  } else if (Race::IsInProgress()) {
    GoOnWithRace();
  } else {
    CheckForPopup();
  }
}

void RaceModeManager::CheckForPopup() {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const bool isCovered = (missions && missions->missionsTab && missions->missionsTab->missionTabOpen) ||
                         (scenes && scenes->IsForScreenOnly());
  if (lockPopup_ || isCovered || LevelChoice::Type() != LevelType::NORMAL) return;
  // Without a video, the player could only refuse, and would wait some levels for the next offer.
  if (CanOfferRace() && CanAccept() && LevelBreak::TakeRoomFor(LevelBreak::Screen::Race)) ShowStartPopup();
}

// The offer of a race would cover the missions, so it comes when their tab has closed.
void RaceModeManager::OnMissionTabStatusChanged(bool isOpen) {
  if (!isOpen) return CheckForPopup();
  if (!GetPopupStatus()) return;
  HidePopup(false);
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) bar->ShowNavBar();
}

void RaceModeManager::HidePopup(bool lockIt) {
  HideStartPopup(false);
  lockPopup_ = lockIt;
}

void RaceModeManager::GoOnWithRace() {
  SetRacerDatasFromSave();
  if (Race::IsTooOld()) {
    LogInfo("Race too old, skipping.");
  } else if (race.playerLevelRemaining <= 0) {
    LogWarning("[RaceModeManager] The stored race has no levels left to win, and ends.");
  } else {
    return RunInLevel();
  }
  race.GiveUp(CurrentLevel());
  ShowEndPopup();
}

// ---- in a level ----

bool RaceModeManager::TryHandleLevelWin() { return isInLevel_ && !std::exchange(levelWinHandled_, true); }

// Counts only newly won levels.
void RaceModeManager::LevelWon() {
  if (!TryHandleLevelWin() || !Race::IsInProgress() || !AreThereRaces()) return;
  ReadRaceAnew();
  const bool isReplayed = Preferences::GetInt(PlayerPrefsKeys::VORTEL_ALREADY_PLAYED_LEVEL) != 0;
  if (LevelManager::IsOnPath() && !isReplayed) race.WinLevel();
}

void RaceModeManager::GoOnAfterRevive() {
  if (!isInLevel_ || !Race::IsInProgress() || !AreThereRaces()) return;
  ReadRaceAnew();
  RunInLevel();
}

// Loads the stored race. The level has not loaded it if races were disabled when the level started.
void RaceModeManager::ReadRaceAnew() {
  HoldRace();
  SetRacerDatasFromSave();
}

// Rivals wait during missions, and during bonus and boss levels: a win does not count for the race there.
void RaceModeManager::RunInLevel() {
  if (LevelChoice::Type() == LevelType::NORMAL) RunRace();
}

// In levels, rivals may also change their speed. On the map, they keep it.
void RaceModeManager::OnRacerWonLevel(int racer) {
  const int rank = race.racers[static_cast<std::size_t>(racer)].rank;
  if (rank > 0) LogInfo("Racer {} just finished the race at spot {}!", racer, rank);
  if (RaceRules::Get().changeRacerTimerPerLevelEveryLevel) race.ChangePace(racer);
  UpdateRaceUI(racer);
}

}  // namespace game
