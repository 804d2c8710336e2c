#include "game/run/controls/RepeatedTaps.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

// Before the components' OnFrame, so that TouchToStart knows the present touch.
void RepeatedTaps::OnCreated() { AppEvents::Frame.Add(this, &RepeatedTaps::Watch); }

void RepeatedTaps::ScreenLeaves() {
  taps_.Begin({.reaction = 0, .series = 1, .nearby = 0.12f});  // 0.12 is about 8 mm on a phone
  isWatching_ = true;
}
void RepeatedTaps::ScreenAppears() { taps_.Appear(); }

// Popups and OFFLINE lie over the new screen, and decide themselves which taps they ignore.
static bool IsCovered() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return (popups && popups->Top()) || PlaneModeController::IsShown();
}

void RepeatedTaps::Watch() {
  const Fingers::Finger* const onUi = Input::OnUi();
  const bool isOnUi = onUi && onUi->wasPressed;
  if (!isOnUi && (!Pointer::WasPressed() || Pointer::TookOver())) return;
  pixel_ = isOnUi ? onUi->position : Pointer::Position();
  time_ = Clock::ForegroundTime();
  isRepeated_ = isWatching_ = isWatching_ && taps_.IsHasty(pixel_);
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!isRepeated_ || !isOnUi || IsCovered() || !scenes || scenes->IsInputBlocked()) return;
  Interface::SetTakesTouches(false);  // cancels the press that a button has just received
  Interface::SetTakesTouches(true);
}

bool RepeatedTaps::IsTapping() const {
  constexpr double longestTap = 0.25;  // seconds
  const float moved = (Pointer::Position() - pixel_).Length() / std::max(Device::ScreenSize().x, 1.0f);
  return isRepeated_ && Clock::ForegroundTime() < time_ + longestTap &&
         moved * Canvas::ScreenSize().x < Interface::tremble;
}

}  // namespace game
