#include "game/accounts/cloud/GameReboot.h"

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/accounts/cloud/RestartRequired.h"
#include "game/flow/FSMManager.h"
#include "game/flow/Preload.h"
#include "game/flow/SceneLoader.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/master/data/RaidController.h"
#include "game/meta/rewards/chests/ChestRoomKeysManager.h"
#include "game/meta/rewards/chests/TrophiesRoadManager.h"
#include "game/meta/rewards/collections/LetterCollectionController.h"
#include "game/meta/rewards/collections/LetterCollectionManager.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/meta/rewards/leagues/LeaguesManager.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3AnalyticsController.h"
#include "game/meta/worldmap/WorldV3SaveFile.h"
#include "game/presentation/levelend/ScoreStreak.h"
#include "game/tower/Base.h"
#include "game/tower/EndlessGenerator.h"
#include "game/tower/ball/PlayerScoreSystem.h"
#include "game/ui/hud/AudioRvButton.h"
#include "game/ui/hud/PreStartScreen.h"
#include "game/ui/shell/SurveyPopupState.h"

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
    const Ref<GameObject> watcher = Scenes::Active().AddObject("GameReboot");  // another scene may come before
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

void GameReboot::ResetPlayerStatics() {
  PlayerPrefsKeys::InvalidatePlayerValues();
  WorldV3SaveFile::Forget();

  // What comes next, or was under way.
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

  // What counts since the start.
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
  if (const Ref<SkinDatabase> skins = SkinDatabase::Instance()) skins->SetScriptableSkinData();
}

}  // namespace game
