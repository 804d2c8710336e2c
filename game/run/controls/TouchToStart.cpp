#include "game/run/controls/TouchToStart.h"

#include <utility>

#include "engine/input/Pointer.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/controls/RepeatedTaps.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "sdk/ads/MorvikAds.h"

namespace game {

// True if a popup will open soon. It would open over the run, and so would a video that the player has just requested.
static bool IsPopupOnItsWay() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && !popups->IsSuspended() && !popups->Top() && popups->PendingCount() > 0;
}

bool TouchToStart::IsLevelHidden() {
  const Ref<GameManager> game = GameManager::Instance();
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  return !game || game->levelPreparing || (bar && bar->isInTransition()) || (scenes && scenes->IsInputBlocked()) ||
         SceneLoader::IsLoadingScreenShown() || IsPopupOnItsWay() || sdk::MorvikAds::RewardedVideo::IsUnderWay();
}

// True while the touch may still be a second tap on the button that led to this level.
static bool MayBeRepeatedTap() {
  const Ref<RepeatedTaps> taps = First<RepeatedTaps>();
  return taps && taps->IsTapping();
}

void TouchToStart::OnFrame() {
  const Ref<GameManager> game = Expected<GameManager>();
  if (!game) return;
  const bool wasHidden = std::exchange(isHidden_, IsLevelHidden());
  const bool touches = Pointer::WasPressed() || (waits_ && Pointer::IsHeld());
  if (isHidden_ || wasHidden) {  // popups are requested in the first frame of a level
    waits_ = Pointer::IsHeld();
  } else {
    waits_ = touches && MayBeRepeatedTap();
    if (touches && !waits_ && !Pointer::IsOverUi()) game->OnPlayClicked();
  }
}

}  // namespace game
