#include "game/accounts/cloud/GameReboot.h"

#include "base/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/accounts/cloud/AccountLoadingPopupView.h"
#include "game/accounts/cloud/RestartRequired.h"
#include "game/flow/FSMManager.h"
#include "game/flow/Preload.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/master/VortelMaster.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/data/RaidController.h"
#include "game/master/run/VortelMasterCore.h"
#include "game/meta/rewards/chests/ChestRoomKeysManager.h"
#include "game/meta/rewards/chests/TrophiesRoadManager.h"
#include "game/meta/rewards/collections/LetterCollectionController.h"
#include "game/meta/rewards/collections/LetterCollectionManager.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3AnalyticsController.h"
#include "game/meta/worldmap/rules/WorldV3SaveFile.h"
#include "game/presentation/levelend/ScoreStreak.h"
#include "game/tower/Base.h"
#include "game/tower/EndlessGenerator.h"
#include "game/tower/ball/PlayerScoreSystem.h"
#include "game/ui/hud/AudioRvButton.h"
#include "game/ui/hud/PreStartScreen.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupHandle.h"
#include "game/ui/popups/PopupManager.h"
#include "game/ui/shell/SurveyPopupState.h"
#include "sdk/ads/MorvikAds.h"

namespace game {
static constexpr const char* PreloadScene = "Preload";

const char* NameOf(RestartReason reason) {
  return reason == RestartReason::AccountDeleted ? "AccountDeleted" : "ProgressRestored";
}

void GameReboot::Run(RestartReason reason) {
  try {
    LogInfo("[GameReboot] Rebooting from {}: {}", PreloadScene, NameOf(reason));
    const Ref<SceneLoader> flow = SceneLoader::Instance();
    const SceneLoad load = flow ? flow->ReloadGame(NameOf(reason)) : Scenes::Load(PreloadScene);
    // Stays until the start scene is loaded, since the active scene may be replaced earlier.
    const Ref<GameObject> watcher = Scenes::Active().AddObject("GameReboot");
    watcher->KeepBetweenScenes();
    CallAfter(watcher, load.Ended(), [load, reason, watcher] {
      watcher->Destroy();
      const Ref<Preload> start = First<Preload>();
      if (load.HasFailed() || (start && !start->HasForgottenLastPlayer())) RestartRequired::Show(reason);
    });
  } catch (...) {
    LogException("[GameReboot]");
    RestartRequired::Show(reason);
  }
}

// Also true while a finished run hands out its rewards, and until the reward of a video has come.
static bool IsInRun() {
  if (sdk::MorvikAds::RewardedVideo::IsUnderWay()) return true;
  const Ref<FSMManager> phases = FSMManager::Instance();
  const Ref<VortelMasterCore> island = First<VortelMasterCore>();
  const GamePhase phase = phases ? phases->CurrentPhase : GamePhase::END;
  return (phase != GamePhase::END && phase != GamePhase::MAIN_MENU) ||
         (island && (island->IsRunning() || island->IsFinishing()));
}

// Returns true on the home screen. Also true between two rounds on the island, if the game begins there: a player who
// only plays on the island would otherwise never get the progress from the cloud.
static bool IsWhereTheGameBegins(const SceneLoader& flow) {
  if (!flow.IsInTower()) return true;
  const Ref<VortelMaster> island = First<VortelMaster>();
  return flow.BeginsInTower() && island && island->IsAtRest();
}

// Returns true in the shop, on the island, and in anything else that the player has opened and a restart would close.
static bool IsInScreen() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if ((flow && !IsWhereTheGameBegins(*flow)) || engine::Window::HasKeyboard()) return true;
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (!popups || !popups->IsBlocking()) return false;
  // Two popups do not count, since the player waits in them for the account's progress: the profile, and the loading
  // popup.
  const bool isWaiting = popups->Top()->Id == AccountLoadingPopupView::PopupId;
  return !isWaiting && !GamePopupRequests::IsOpen(GamePopupRequests::PlayerProfile);
}

bool GameReboot::WouldInterrupt() { return IsInRun() || IsInScreen(); }

void GameReboot::ResetPlayerStatics() {
  PlayerPrefsKeys::InvalidatePlayerValues();
  WorldV3SaveFile::Forget();

  // The next level, and a run that was under way.
  EndlessGenerator::ResetSession();
  Base::SetCurrentLevel(PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Get());
  LevelChoice::Specific = nullptr;
  LevelChoice::Select(LevelType::NORMAL);
  SceneLoader::playsAtOnce = false;
  PlayerScoreSystem::SetTotal(0);
  ScoreStreak::Clear();
  ServiceLocator::LastCompletedPercent = 0;
  ServiceLocator::CompletedCountriesCount = 0;
  LetterCollectionController::DiscardPendingLetter();
  ChestRoomKeysManager::DiscardPendingKeys();

  // Values that count since the start of the game.
  LetterCollectionManager::ResetSession();
  LeaguesManager::SessionNumberOne = false;
  TrophiesRoadManager::IsFreeChest = false;
  WorldV3AnalyticsController::LastNeededCountries = -1;
  SeasonalWordHunt::ResetSession();
  SurveyPopupState::ResetSession();
  PreStartScreen::ResetSession();
  AudioRvButton::ResetSession();
  FSMManager::ResetSession();
  RaidController::Forget();
  PlayerInfo::Instance().Forget();
  if (const Ref<SkinDatabase> skins = SkinDatabase::Instance()) skins->SetScriptableSkinData();
}

}  // namespace game
