#include "game/common/helpers/PerlinNoise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace game {
namespace {

// Returns the slope at a point of the grid: one of eight directions, the same in each run of the game.
float Slope(int x, int y, float dx, float dy) {
  std::uint32_t hash = static_cast<std::uint32_t>(x) * 0x9E3779B1u ^ static_cast<std::uint32_t>(y) * 0x85EBCA77u;
  hash = (hash ^ (hash >> 15)) * 0x2C1B3C6Du;
  const float u = hash & 1u << 16 ? dx : dy, v = hash & 1u << 16 ? dy : dx;
  return (hash & 1u << 17 ? u : -u) + (hash & 1u << 18 ? v : -v) * 0.5f;
}

float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
  const float left = std::floor(x), low = std::floor(y);
  const int column = static_cast<int>(left), row = static_cast<int>(low);
  const float dx = x - left, dy = y - low, across = Fade(dx);
  const float below = std::lerp(Slope(column, row, dx, dy), Slope(column + 1, row, dx - 1, dy), across);
  const float above = std::lerp(Slope(column, row + 1, dx, dy - 1), Slope(column + 1, row + 1, dx - 1, dy - 1), across);
  return std::clamp(0.5f + std::lerp(below, above, Fade(dy)) * 0.66f, 0.0f, 1.0f);
}

}  // namespace game
