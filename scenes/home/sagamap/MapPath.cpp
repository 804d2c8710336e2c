/*
 * Computes places on and beside the path, as a smooth curve through the X values that PathX gives
 * for whole levels.
 */
#include "scenes/home/sagamap/MapPath.h"

namespace scenes {
using base::Vec3;

float PathX(int level) {
  constexpr float sides[] = {1.9f, -0.7f, -2.6f, -2.0f, 0.5f, 2.6f, 2.2f, -0.3f, -2.5f, -0.6f};
  return sides[(level % 10 + 10) % 10];
}

Vec3 PathAt(float level) {
  // Rounds down below zero too: level -0.5 lies half-way from -1 to 0.
  const int before = static_cast<int>(std::floor(level));
  const float t = level - static_cast<float>(before);
  const float a = PathX(before - 1), b = PathX(before), c = PathX(before + 1), d = PathX(before + 2);
  const float x =
      0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
  return {x, 0, level * levelSpacing};
}

Vec3 PathDirection(float level) { return (PathAt(level + 0.02f) - PathAt(level - 0.02f)).Normalized(); }

Vec3 BesideLevel(int level, Vec3 from) {
  const Vec3 at = PathAt(static_cast<float>(level));
  // Level 0, at X 1.9, gets its chest at X -0.25.
  return at + Vec3{at.x > 0 ? -from.x : from.x, 0, from.z};
}

}  // namespace scenes
