#include "game/flow/LegacyUIOpener.h"

#include <utility>

#include "base/Log.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAdsManager.h"
#include "game/ui/UI.h"

namespace game {

void LegacyUIOpener::CompleteGameplayEntry(bool) {
  SuspendForLevelTransition();
  entrySuspended = false;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!scenes) return;
  if (std::exchange(scenes->rvOnGameplayScene, false)) {
    entryDelay = CallAfter(this, Seconds(0.5), [this, generation = entryGeneration] { PlayVideo(generation); });
  }
  if (std::exchange(scenes->shouldAutoOpenShop, false)) NotBuilt("the skin shop");
  if (std::exchange(scenes->shouldAutoOpenSettings, false)) {
    if (const Ref<UI> ui = UI::Instance()) ui->SettingsClicked();
  }
  if (std::exchange(scenes->shouldAutoOpenChallengesTab, false)) NotBuilt("the missions tab");
  if (std::exchange(scenes->shouldAutoOpenLeagueTab, false)) NotBuilt("the leagues");
}

void LegacyUIOpener::PlayVideo(int generation) {
  if (!IsEntryCurrent(generation)) return;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return RVPlayed(false);
  const Ref<LegacyUIOpener> self = this;
  ads->ShowVideo(
      [self, generation](bool watched) {
        if (self && self->IsEntryCurrent(generation)) self->RVPlayed(watched);
      },
      "PlayRVLevel");
}

void LegacyUIOpener::RVPlayed(bool success) {
  if (entrySuspended) return;
  if (success) return LogInfo("[LegacyUIOpener] Rewarding RV");
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) scenes->LevelOver(true, false, false);
}

void LegacyUIOpener::SuspendForLevelTransition() {
  entrySuspended = true;
  ++entryGeneration;
  entryDelay.Stop();
  StopRoutines();
}

}  // namespace game
