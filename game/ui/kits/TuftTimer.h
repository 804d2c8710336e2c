#pragma once
#include <functional>

#include "base/Routine.h"
#include "game/Game.h"

namespace game {

// Calls back again and again.
class TuftTimer : public Component {
 public:
  // `duration` seconds from one call to the next, -1 loops: for ever. Immediately: also once at the start.
  void StartTimerTween(float duration, int loops, std::function<void()> onComplete, bool callImmediately) {
    StartRoutine(StartTimer(duration, loops, std::move(onComplete), callImmediately));
  }
  static Routine StartTimer(float duration, int loops, std::function<void()> onComplete, bool callImmediately);
  void ClearTimerTweens() { StopRoutines(); }
};

}  // namespace game
