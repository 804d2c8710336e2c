#pragma once
#include "base/Routine.h"
#include "engine/platform/Clock.h"

namespace engine {

// As RealSeconds, but also over while a calm screen stands still.
inline base::Wait ForegroundSeconds(double seconds) {
  constexpr double atOnce = 1e-6;  // the lengths of many frames add up to a little less
  return base::Until([end = Clock::ForegroundTime() + seconds - atOnce] { return Clock::ForegroundTime() >= end; });
}

}  // namespace engine
