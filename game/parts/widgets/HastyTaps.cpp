#include "game/parts/widgets/HastyTaps.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"

namespace game {
using engine::Clock;

void HastyTaps::Begin(const Rules& rules) {
  rules_ = rules;
  const engine::Input::Contact& contact = engine::Input::LastContact();
  last_ = {contact.pixel, contact.time};
  shown_ = 0;
  wasHasty_ = false;
}

void HastyTaps::Appear() { shown_ = Clock::ForegroundTime(); }

bool HastyTaps::IsHasty(base::Vec2 pixel) {
  const Tap tap = {pixel, Clock::ForegroundTime()};
  if (wasHasty_ && last_.time == tap.time) return true;
  wasHasty_ = Judge(tap);
  last_ = tap;
  return wasHasty_;
}

bool HastyTaps::Judge(const Tap& tap) const {
  constexpr double toReact = 0.4;  // seconds from the first picture to a tap at the same place
  constexpr double longest = 3;    // seconds after which a tap counts even within a series
  const bool isElsewhere = (tap.pixel - last_.pixel).Length() > rules_.nearby * engine::Device::ScreenSize().x;
  const double seriesEnds = last_.time + rules_.series;
  if (shown_ == 0) return isElsewhere ? rules_.reaction > 0 : tap.time < seriesEnds;
  if (isElsewhere) return tap.time < shown_ + rules_.reaction;
  return tap.time < std::min(std::max(shown_ + toReact, seriesEnds), shown_ + longest);
}

}  // namespace game
