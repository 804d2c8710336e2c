/*
 * Alternates waiting and calling back in a coroutine; without loops, only the immediate call can
 * happen.
 */
#include "spare/parts/TuftTimer.h"

namespace game {

Routine TuftTimer::StartTimer(float duration, int loops, std::function<void()> onComplete, bool callImmediately) {
  if (callImmediately) onComplete();
  while (loops == -1 || loops-- > 0) {
    co_await Seconds(duration);
    onComplete();
  }
}

}  // namespace game
