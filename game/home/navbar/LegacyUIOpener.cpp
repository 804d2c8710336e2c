#include "game/home/navbar/LegacyUIOpener.h"

#include <utility>

#include "base/Log.h"
#include "game/common/helpers/Expected.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/leagues/LeagueTab.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/UI.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"

namespace game {

// Opens the popup in this frame, since the player would otherwise see the level first. The popup appears without its
// growing animation, but with the usual sound.
static void ShowAtOnce(const Component& opener, const char* popup) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  const auto request = ScenePopupBindings::HandleFor(opener, popup);
  if (!popups || !request) return;
  request->IsAskedFor = true;  // the player has pressed its button on the home screen
  popups->PresentImmediately(request);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
}

// If the scene is loaded ahead, the requests wait until the first level begins.
void LegacyUIOpener::OnStart() {
  if (!SceneLoader::IsGameplayPrewarming()) CompleteGameplayEntry(true);
}

void LegacyUIOpener::CompleteGameplayEntry(bool coldLoad) {
  SuspendForLevelTransition();
  entrySuspended_ = false;
  const Ref<SceneLoader> scenes = Expected<SceneLoader>();
  if (!scenes) return;
  if (std::exchange(scenes->rvOnGameplayScene, false)) {
    entryDelay_ = CallAfter(this, Seconds(0.5), entry_.Only([this] { PlayVideo(); }));
  }
  scenes->screenLeadsHome = scenes->IsForScreenOnly();
  const Ref<CasualUIManager> shop = CasualUIManager::Instance();
  if (std::exchange(scenes->shouldAutoOpenShop, false) && shop) {
    shop->OpenSkinShop(ETrackingEventActionFrom::MAINVIEW);
    ShowAtOnce(*this, CasualUIManager::popup);
  }
  if (std::exchange(scenes->shouldAutoOpenSettings, false)) {
    if (const Ref<UI> ui = Expected<UI>()) ui->SettingsClicked();
  }
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (std::exchange(scenes->shouldAutoOpenChallengesTab, false) && missions && missions->missionsTab) {
    missions->missionsTab->OpenMissionTab();
    ShowAtOnce(*this, MissionsTab::popup);
  }
  const bool wantsLeague = std::exchange(scenes->shouldAutoOpenLeagueTab, false);
  const bool wantsLeagueInfo = std::exchange(scenes->shouldAutoOpenLeagueInfoTab, false);
  if (!wantsLeague && !wantsLeagueInfo) return;  // the league and its information are the same screen
  if (!coldLoad) return OpenLeagueTab();
  // In a new scene, the tab has not subscribed yet.
  CallAfter(this, Seconds(0.3), entry_.Only([this] { OpenLeagueTab(); }));
}

void LegacyUIOpener::OpenLeagueTab() {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  if (entrySuspended_ || !leagues) return;
  leagues->OpenLeagueTab();
  if (const Ref<SceneLoader> scenes = Expected<SceneLoader>()) scenes->shouldAutoOpenLeagueTab = false;
  ShowAtOnce(*this, LeagueTab::popup);
}

void LegacyUIOpener::PlayVideo() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (popups && popups->IsSuspended()) return;  // the player is already leaving the level
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return RVPlayed(false);
  ads->ShowVideo(entry_.Only([this](bool watched) { RVPlayed(watched); }), "PlayRVLevel");
}

void LegacyUIOpener::RVPlayed(bool success) {
  if (entrySuspended_) return;
  if (success) return LogInfo("[LegacyUIOpener] Rewarding RV");
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (scenes) scenes->LevelOver(true, false, true);  // no level was played
}

void LegacyUIOpener::SuspendForLevelTransition() {
  entrySuspended_ = true;
  entry_.Next();
  entryDelay_.Stop();
  StopRoutines();
}

}  // namespace game
