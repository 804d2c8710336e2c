#include "game/run/finish/SlowMotion.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Clock.h"

namespace game {

bool SlowMotion::IsMine() const { return written_ >= 0 && std::abs(Clock::TimeScale() - written_) < 1e-6f; }

void SlowMotion::GiveBack() {
  Clock::SetTimeScale(prior_);
  written_ = -1;
}

void SlowMotion::Start(Component& owner, float factor, float delay, float longest) {
  if (factor >= 1 || !owner.IsAwake()) return;
  routine_.Stop();
  if (!owned_) prior_ = Clock::TimeScale();
  owned_ = true;
  routine_ = owner.StartRoutine(Run(factor, delay, longest));
}

Routine SlowMotion::Run(float factor, float delay, float longest) {
  if (delay > 0) co_await RealSeconds(delay);
  written_ = prior_ * std::max(factor, 0.0f);
  Clock::SetTimeScale(written_);
  const double end = Clock::RealTime() + longest;
  while (Clock::RealTime() < end) {
    co_await NextFrame();
    if (!IsMine()) {
      owned_ = false;
      co_return;
    }
  }
  End(Rest::Forget);
}

void SlowMotion::End(Rest rest) {
  routine_.Stop();
  owned_ = false;
  if (IsMine()) {
    GiveBack();
  } else if (rest == Rest::Forget) {
    written_ = -1;
  }
}

void SlowMotion::Update() {
  if (!owned_ && IsMine()) GiveBack();
}

}  // namespace game
