#pragma once
#include "game/Game.h"

namespace game {

// ---- coordinates ----

// The same with another coordinate.
inline Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
inline Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
inline Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
inline Vec2 WithX(Vec2 v, float x) { return {x, v.y}; }
inline Vec2 WithY(Vec2 v, float y) { return {v.x, y}; }
inline Vec3 WithZ(Vec2 v, float z) { return {v.x, v.y, z}; }
inline Vec3 WithAddX(Vec3 v, float x) { return {v.x + x, v.y, v.z}; }
inline Vec3 WithAddY(Vec3 v, float y) { return {v.x, v.y + y, v.z}; }
inline Vec3 WithAddZ(Vec3 v, float z) { return {v.x, v.y, v.z + z}; }

inline Vec3 Abs(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }
inline Vec2 xy(Vec3 v) { return {v.x, v.y}; }
inline Vec2 ToVector2(Vec3 v) { return {v.x, v.z}; }  // seen from above
inline Vec3 FlattenedXZ(Vec3 v) { return {v.x, 0, v.z}; }
inline Vec3 FlattenedXY(Vec3 v) { return {v.x, v.y, 0}; }
inline Vec3 FlattenedZY(Vec3 v) { return {0, v.y, v.z}; }
inline float DistanceFlat(Vec3 a, Vec3 b) { return FlattenedXZ(a - b).Length(); }  // whatever their heights

// The point of the line that is nearest to `point`. A direction of no length gives the point of the line itself.
inline Vec3 NearestPointOnLine(Vec3 direction, Vec3 point, Vec3 pointOnLine = {}) {
  const Vec3 along = direction.Normalized();
  return pointOnLine + along * Dot(point - pointOnLine, along);
}

// ---- ranges ----

// Where t of 0 to 1 lies in the range from x to y, and back. Neither leaves the range.
inline float Lerp(Vec2 range, float t) { return base::Mix(range.x, range.y, t); }
inline float InverseLerp(Vec2 range, float value) {
  return range.x == range.y ? 0 : std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
}
inline float Map(float value, Vec2 from, Vec2 to) {  // from one range to another, also beyond their ends
  return to.x + (value - from.x) / (from.y - from.x) * (to.y - to.x);
}

}  // namespace game
