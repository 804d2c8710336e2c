#include "game/parts/widgets/TapGuard.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"

namespace game {
using engine::Clock;

void TapGuard::Begin(double seconds, double reaction) {
  holding_ = true;
  seconds_ = seconds;
  reaction_ = reaction;
  begun_ = Clock::ForegroundTime();
  shown_ = end_ = 0;
  const engine::Input::Contact& contact = engine::Input::LastContact();
  last_ = {contact.pixel, contact.time};
}

bool TapGuard::IsHasty(const Tap& tap) const {
  constexpr double series = 0.75;  // seconds between two taps of a series
  constexpr float nearby = 0.2f;   // widths of the screen
  const bool isElsewhere = (tap.pixel - last_.pixel).Length() > nearby * engine::Device::ScreenSize().x;
  if (isElsewhere) return tap.time < shown_ + reaction_;
  return tap.time < std::max(shown_ + toReact, last_.time + series);
}

void TapGuard::Update() {
  const double now = Clock::ForegroundTime();
  if (!holding_ || now == begun_) return;  // the first picture is drawn at the end of the frame
  if (end_ == 0) {
    shown_ = now;
    end_ = now + seconds_;
  }
  const engine::Fingers::Finger* const finger = engine::Input::OnUi();
  if (finger && finger->wasPressed && last_.time != now) {  // not yet judged in this frame
    const Tap tap = {finger->position, now};
    end_ = IsHasty(tap) ? std::min(std::max(end_, now + 0.6 * seconds_), shown_ + 3 * seconds_) : now;
    last_ = tap;
  }
  holding_ = now < end_;
}

void GuardedGroup::OnCreated() { engine::Interface::BeforePress.Add(this, &GuardedGroup::Watch); }

void GuardedGroup::Guard() {
  guard_.Begin(seconds.value_or(engine::Button::IsClicking() ? TapGuard::expected : TapGuard::unexpected), reaction);
  SetInteractable(false);
}

void GuardedGroup::Watch() {
  if (!guard_.IsHolding()) return;
  guard_.Update();
  if (!guard_.IsHolding()) SetInteractable(true);
}

}  // namespace game
