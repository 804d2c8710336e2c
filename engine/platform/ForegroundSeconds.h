#pragma once
#include "base/Routine.h"
#include "engine/platform/Clock.h"

namespace engine {

// As RealSeconds, but also over while a calm screen stands still.
inline base::Wait ForegroundSeconds(double seconds) {
  return base::Until([end = Clock::ForegroundTime() + seconds] { return Clock::ForegroundTime() >= end; });
}

}  // namespace engine
