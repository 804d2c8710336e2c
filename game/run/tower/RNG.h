#pragma once
#include <cmath>

#include "base/Random.h"

namespace game {

// The random generator of the run.
struct RNG {
  static bool Chance(float percent) { return Range(0, 100) < percent; }
  static float Range(float min, float max) { return base::Random::Shared().Between(min, max); }
  static float RangeRandomSign(float min, float max) {
    const float size = Range(std::abs(min), std::abs(max));
    return Range(0, 1) < 0.5f ? -size : size;
  }
};

}  // namespace game
