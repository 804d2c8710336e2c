#pragma once
#include <functional>

#include "base/Routine.h"
#include "game/common/Game.h"

namespace game {

// Runs a callback repeatedly.
class TuftTimer : public Component {
 public:
  // Calls `onComplete` every `duration` seconds, `loops` times; -1: for ever. With `callImmediately` also once at the
  // start.
  static Routine StartTimer(float duration, int loops, std::function<void()> onComplete, bool callImmediately);

  // ---- for callers outside this game ----
  void StartTimerTween(float duration, int loops, std::function<void()> onComplete, bool callImmediately) {
    StartRoutine(StartTimer(duration, loops, std::move(onComplete), callImmediately));
  }
  void ClearTimerTweens() { StopRoutines(); }
};

}  // namespace game
