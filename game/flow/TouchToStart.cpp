#include "game/flow/TouchToStart.h"

#include <utility>

#include "engine/input/Pointer.h"
#include "game/flow/GameManager.h"
#include "game/flow/LoadingScreen.h"
#include "game/flow/SceneLoader.h"
#include "game/ui/navbar/NavBarManager.h"
#include "game/ui/popups/PopupManager.h"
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
         First<LoadingScreen>() || IsPopupOnItsWay() || sdk::MorvikAds::RewardedVideo::IsUnderWay();
}

void TouchToStart::OnFrame() {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game) return;
  const bool wasHidden = std::exchange(isHidden_, IsLevelHidden());
  if (isHidden_ || wasHidden) {  // popups are requested in the first frame of a level
    early_ = Pointer::IsHeld();
  } else if (Pointer::WasPressed() || (early_ && Pointer::IsHeld())) {
    early_ = false;
    if (!Pointer::IsOverUi()) game->OnPlayClicked();
  } else {
    early_ = false;
  }
}

}  // namespace game
