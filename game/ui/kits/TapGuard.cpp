#include "game/ui/kits/TapGuard.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"

namespace game {
using engine::Clock;

void TapGuard::Begin(double seconds) {
  holding_ = true;
  seconds_ = seconds;
  begun_ = Clock::ForegroundTime();
  end_ = latestEnd_ = 0;
}

void TapGuard::Update() {
  const double now = Clock::ForegroundTime();
  if (!holding_ || now == begun_) return;  // the first picture is drawn at the end of the frame
  if (end_ == 0) {
    end_ = now + seconds_;
    latestEnd_ = now + 3 * seconds_;
  }
  const engine::Fingers::Finger* const finger = engine::Input::OnUi();
  if (finger && finger->wasPressed) end_ = std::min(std::max(end_, now + 0.6 * seconds_), latestEnd_);
  holding_ = now < end_;
}

void GuardedGroup::Guard() {
  guard_.Begin(seconds.value_or(engine::Button::IsClicking() ? TapGuard::expected : TapGuard::unexpected));
  SetInteractable(false);
}

void GuardedGroup::OnFrame() {
  if (!guard_.IsHolding()) return;
  guard_.Update();
  if (!guard_.IsHolding()) SetInteractable(true);
}

}  // namespace game
