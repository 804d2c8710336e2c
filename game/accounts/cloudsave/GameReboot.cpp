#include "game/accounts/cloudsave/GameReboot.h"

#include "base/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/accounts/cloudsave/RestartRequired.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/startup/Preload.h"
#include "game/island/VortelMaster.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/SceneLoader.h"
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

// Returns true while the player waits in the loading popup, such as for the progress of the account. A run below this
// popup is paused, and would never end.
static bool IsPlayerWaiting() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->Top() && popups->Top()->Id == AccountLoadingPopupView::PopupId;
}

// Also true while a finished run hands out its rewards.
static bool IsInRun() {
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
  // The profile does not count, since the player may wait there for the account's progress.
  return popups && popups->IsBlocking() && !GamePopupRequests::IsOpen(GamePopupRequests::PlayerProfile);
}

bool GameReboot::WouldInterrupt() {
  if (sdk::MorvikAds::RewardedVideo::IsUnderWay()) return true;  // the reward of a video must come first
  return !IsPlayerWaiting() && (IsInRun() || IsInScreen());
}

void GameReboot::ResetPlayerStatics() {
  PlayerPrefsKeys::InvalidatePlayerValues();
  PlayerTurn::Next();
  if (const Ref<SkinDatabase> skins = SkinDatabase::Instance()) skins->SetScriptableSkinData();
}

}  // namespace game
