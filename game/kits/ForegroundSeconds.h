#pragma once
#include "base/Routine.h"
#include "engine/platform/Clock.h"

namespace game {

// As RealSeconds, but also over while a calm screen stands still.
inline base::Wait ForegroundSeconds(double seconds) {
  using engine::Clock;
  return base::Until([end = Clock::ForegroundTime() + seconds] { return Clock::ForegroundTime() >= end; });
}

}  // namespace game
