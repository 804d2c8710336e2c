#include "app/Rest.h"

#include <algorithm>
#include <utility>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/tween/Tweens.h"

namespace app {
using namespace engine;

void Rest::End() { touched_ = Clock::RealTime(); }

Rest::Kind Rest::AfterFrame() {
  constexpr double calmAfter = 3, stillAfter = 20;
  const int tweens = Tweens::Begun();
  // A new tween ends the longest rest: its first picture must not wait up to a second.
  const bool begins = std::exchange(tweens_, tweens) != tweens && kind_ == Kind::Still;
  if (begins || Pointer::IsHeld() || Pointer::WasReleased()) touched_ = Clock::RealTime();
  const double calm = std::min(Graphics::CalmFor(), Clock::RealTime() - touched_);
  kind_ = calm > stillAfter ? Kind::Still : calm > calmAfter ? Kind::Slow : Kind::None;
  if (kind_ != Kind::None) Clock::Rest();
  return kind_;
}

}  // namespace app
