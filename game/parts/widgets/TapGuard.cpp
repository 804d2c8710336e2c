#include "game/parts/widgets/TapGuard.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"

namespace game {
using engine::Clock;

void TapGuard::Begin(double seconds, const HastyTaps::Rules& rules) {
  holding_ = true;
  seconds_ = seconds;
  begun_ = Clock::ForegroundTime();
  end_ = latestEnd_ = 0;
  taps_.Begin(rules);
}

void TapGuard::Update() {
  const double now = Clock::ForegroundTime();
  if (!holding_ || now == begun_) return;  // the first picture is drawn at the end of the frame
  if (end_ == 0) {
    taps_.Appear();
    end_ = now + seconds_;
    latestEnd_ = now + 3 * seconds_;
  }
  const engine::Fingers::Finger* const finger = engine::Input::OnUi();
  if (finger && finger->wasPressed) {
    end_ = taps_.IsHasty(finger->position) ? std::min(std::max(end_, now + 0.6 * seconds_), latestEnd_) : now;
  }
  holding_ = now < end_;
}

void GuardedGroup::OnCreated() { engine::Interface::BeforePress.Add(this, &GuardedGroup::Watch); }

void GuardedGroup::Guard() {
  guard_.Begin(seconds.value_or(engine::Button::IsClicking() ? TapGuard::expected : TapGuard::unexpected), rules);
  SetInteractable(false);
}

void GuardedGroup::Watch() {
  if (!guard_.IsHolding()) return;
  guard_.Update();
  if (!guard_.IsHolding()) SetInteractable(true);
}

}  // namespace game
