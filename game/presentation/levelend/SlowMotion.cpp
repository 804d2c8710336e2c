/*
 * Recognises its own slow time scale by comparing the clock with the value it wrote. Run gives up
 * once the clock differs, but leaves that value set, so that Update can undo the slow scale when
 * IsMine holds again.
 */
#include "game/presentation/levelend/SlowMotion.h"

#include <cmath>

#include "engine/platform/Clock.h"

namespace game {

bool SlowMotion::IsMine() const { return written > 0 && std::abs(Clock::TimeScale() - written) < 1e-6f; }

void SlowMotion::GiveBack() {
  Clock::SetTimeScale(prior);
  written = -1;
}

void SlowMotion::Start(Component& owner, float factor, float delay, float longest) {
  if (factor >= 1 || !owner.IsAwake()) return;
  routine.Stop();
  // A restart keeps the first prior: from 1, two starts with factor 0.5 both give 0.5, not 0.25.
  if (!owned) prior = Clock::TimeScale();
  owned = true;
  routine = owner.StartRoutine(Run(factor, delay, longest));
}

Routine SlowMotion::Run(float factor, float delay, float longest) {
  if (delay > 0) co_await RealSeconds(delay);
  written = prior * factor;
  Clock::SetTimeScale(written);
  const double end = Clock::RealTime() + longest;
  while (Clock::RealTime() < end) {
    co_await NextFrame();
    if (!IsMine()) {
      owned = false;
      co_return;
    }
  }
  End(Rest::Forget);
}

void SlowMotion::End(Rest rest) {
  routine.Stop();
  owned = false;
  if (IsMine()) {
    GiveBack();
  } else if (rest == Rest::Forget) {
    written = -1;
  }
}

void SlowMotion::Update() {
  if (!owned && IsMine()) GiveBack();
}

}  // namespace game
