#pragma once
#include <optional>

#include "base/Random.h"
#include "game/common/Game.h"

namespace game {

// ---- coordinates ----

// Return a copy of the vector with another coordinate.
inline Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
inline Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
inline Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
inline Vec2 WithX(Vec2 v, float x) { return {x, v.y}; }
inline Vec2 WithY(Vec2 v, float y) { return {v.x, y}; }
inline Vec3 WithZ(Vec2 v, float z) { return {v.x, v.y, z}; }
inline Vec3 WithAddX(Vec3 v, float x) { return {v.x + x, v.y, v.z}; }
inline Vec3 WithAddY(Vec3 v, float y) { return {v.x, v.y + y, v.z}; }
inline Vec3 WithAddZ(Vec3 v, float z) { return {v.x, v.y, v.z + z}; }
inline Vec2 WithAddX(Vec2 v, float x) { return {v.x + x, v.y}; }
inline Vec2 WithAddY(Vec2 v, float y) { return {v.x, v.y + y}; }
inline Color With(Color color, std::optional<float> r = {}, std::optional<float> g = {}, std::optional<float> b = {},
                  std::optional<float> a = {}) {
  return {r.value_or(color.r), g.value_or(color.g), b.value_or(color.b), a.value_or(color.a)};
}

inline Vec3 Abs(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
inline Vec2 xy(Vec3 v) { return {v.x, v.y}; }
inline Vec2 ToVector2(Vec3 v) { return {v.x, v.z}; }  // x and z: the vector seen from above
inline Vec3 ONE(Vec3) { return {1, 1, 1}; }
inline Vec3 Flattened(Vec3 v) { return {v.x, 0, v.z}; }
inline Vec3 FlattenedXZ(Vec3 v) { return Flattened(v); }
inline Vec3 FlattenedXY(Vec3 v) { return {v.x, v.y, 0}; }
inline Vec3 FlattenedZY(Vec3 v) { return {0, v.y, v.z}; }
inline float DistanceFlat(Vec3 a, Vec3 b) { return FlattenedXZ(a - b).Length(); }  // ignores the height

inline Vec3 LerpMe(Vec3 v, Vec3 final, float t) { return base::Mix(v, final, t); }

// Returns the nearest point on a line, or on an axis through the origin. Normalizes the direction unless `isNormalized`
// is true. For a direction of length 0, returns the point of the line, or the origin.
inline Vec3 NearestPointOnLine(Vec3 direction, Vec3 point, Vec3 pointOnLine = {}, bool isNormalized = false) {
  const Vec3 along = isNormalized ? direction : direction.Length() < 1e-5f ? Vec3() : direction.Normalized();
  return pointOnLine + along * Dot(point - pointOnLine, along);
}
inline Vec3 NearestPointOnAxis(Vec3 axis, Vec3 point, bool isNormalized = false) {
  return NearestPointOnLine(axis, point, {}, isNormalized);
}

// ---- random values ----

struct WholeRange {
  int x = 0;
  int y = 0;  // exclusive end
};
inline float RandomBetween(Vec2 range) { return Random::Shared().Between(range.x, range.y); }
inline float RandomBetween(Vec2 range, Random& generator) {
  return base::Mix(range.x, range.y, static_cast<float>(generator.Real()));
}
inline int RandomBetween(WholeRange range, Random& generator = Random::Shared()) {
  return generator.Between(range.x, range.y);
}
// Returns a point up to 1 unit beside the starting point, at twice its height.
inline Vec3 RandomDirection(Vec3, Vec3 startingPoint) {
  const Vec2 aside = Random::Shared().InUnitDisc();
  return {startingPoint.x + aside.x, 2 * startingPoint.y, startingPoint.z + aside.y};
}
inline Vec3 RandomizeX(Vec3 v, float lateral) { return WithX(v, RandomBetween(Vec2{-lateral, lateral})); }

// ---- ranges ----

// Lerp returns the position of t, from 0 to 1, in the range from x to y. InverseLerp is the inverse. Neither leaves the
// range.
inline float Lerp(Vec2 range, float t) { return base::Mix(range.x, range.y, t); }
inline float InverseLerp(Vec2 range, float value) {
  return range.x == range.y ? 0 : std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
}
// Maps a value from one range to another. Does not clamp the result.
inline float Map(float value, float fromSource, float toSource, float fromTarget, float toTarget) {
  return fromTarget + (value - fromSource) / (toSource - fromSource) * (toTarget - fromTarget);
}

}  // namespace game
