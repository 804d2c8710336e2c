#pragma once
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/physics/Bounds.h"
#include "game/common/Game.h"

namespace game {

// Helpers for points and boxes of meshes.
struct MathExtensions {
  static Vec3 Mask(Vec3 point, Vec3 mask) { return {point.x * mask.x, point.y * mask.y, point.z * mask.z}; }
  static bool Approx(float a, float b) {  // true if the numbers are equal except for rounding errors
    const float larger = std::max(std::abs(a), std::abs(b));
    return std::abs(a - b) < std::max(1e-6f * larger, 8 * std::numeric_limits<float>::denorm_min());
  }
  static bool Approx(Vec3 a, Vec3 b) { return Approx(a.x, b.x) && Approx(a.y, b.y) && Approx(a.z, b.z); }
  static Bounds Offset(const Bounds& box, float x, float y, float z) {
    return {box.low + Vec3{x, y, z}, box.high + Vec3{x, y, z}};
  }
};

}  // namespace game
