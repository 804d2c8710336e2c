#include "game/run/flow/RepeatedTaps.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/adverts/PlaneModeController.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

// Before the components' OnFrame, so that TouchToStart knows the present touch.
void RepeatedTaps::OnCreated() { AppEvents::Frame.Add(this, &RepeatedTaps::Watch); }

void RepeatedTaps::ScreenLeaves() {
  isWatching_ = true;
  appeared_.reset();
}
void RepeatedTaps::ScreenAppears() { appeared_ = Clock::ForegroundTime(); }

bool RepeatedTaps::IsRepeated(const Tap& tap) const {
  constexpr double series = 1;     // seconds between two taps of a series
  constexpr double longest = 3;    // seconds after which a tap counts even within a series
  constexpr float nearby = 0.12f;  // widths of the screen, about 8 mm on a phone
  if (!isWatching_ || (tap.pixel - last_.pixel).Length() > nearby * Device::ScreenSize().x) return false;
  if (!appeared_) return tap.time < last_.time + series;
  return tap.time < std::min(std::max(last_.time + series, *appeared_ + TapGuard::expected), *appeared_ + longest);
}

// Popups and OFFLINE lie over the new screen, and decide themselves which taps they ignore.
static bool IsCovered() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return (popups && popups->Top()) || PlaneModeController::IsShown();
}

void RepeatedTaps::Watch() {
  const Fingers::Finger* const onUi = Input::OnUi();
  const bool isOnUi = onUi && onUi->wasPressed;
  if (!isOnUi && (!Pointer::WasPressed() || Pointer::TookOver())) return;
  const Tap tap = {isOnUi ? onUi->position : Pointer::Position(), Clock::ForegroundTime()};
  isRepeated_ = isWatching_ = IsRepeated(tap);
  last_ = tap;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!isRepeated_ || !isOnUi || IsCovered() || !scenes || scenes->IsInputBlocked()) return;
  Interface::SetTakesTouches(false);  // cancels the press that a button has just received
  Interface::SetTakesTouches(true);
}

bool RepeatedTaps::IsTapping() const {
  constexpr double longestTap = 0.25;  // seconds
  const float moved = (Pointer::Position() - last_.pixel).Length() / std::max(Device::ScreenSize().x, 1.0f);
  return isRepeated_ && Clock::ForegroundTime() < last_.time + longestTap &&
         moved * Canvas::ScreenSize().x < Interface::tremble;
}

}  // namespace game
