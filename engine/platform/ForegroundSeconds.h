#pragma once
#include "base/Routine.h"
#include "engine/platform/Clock.h"

namespace engine {

// Like RealSeconds, but the time also runs while the screen rests.
inline base::Wait ForegroundSeconds(double seconds) {
  constexpr double atOnce = 1e-6;  // rounding error of many added frame times
  return base::Until([end = Clock::ForegroundTime() + seconds - atOnce] { return Clock::ForegroundTime() >= end; });
}

}  // namespace engine
