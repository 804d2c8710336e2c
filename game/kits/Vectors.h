#pragma once
#include "game/Game.h"

namespace game {

// The same with another coordinate.
inline Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
inline Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
inline Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
inline Vec2 WithX(Vec2 v, float x) { return {x, v.y}; }
inline Vec2 WithY(Vec2 v, float y) { return {v.x, y}; }

// Where t of 0 to 1 lies in the range from x to y, and back. Neither leaves the range.
inline float Lerp(Vec2 range, float t) { return base::Mix(range.x, range.y, t); }
inline float InverseLerp(Vec2 range, float value) {
  return range.x == range.y ? 0 : std::clamp((value - range.x) / (range.y - range.x), 0.0f, 1.0f);
}

}  // namespace game
