#include "base/Random.h"

#include <cstdlib>

// Knuth's subtractive generator. Words 1 to 55 are its state, words 56 and 57 its two positions in the state.
namespace base {
namespace {
constexpr std::int32_t big = 2147483647;

// Subtracts with wrap-around: a large seed can make the difference exceed 32 bits.
std::int32_t Difference(std::int32_t a, std::int32_t b) {
  const auto difference = static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
  return difference < 0 ? difference + big : difference;
}
}  // namespace

Random::Random(std::int32_t seed) : state_{} {
  const std::int32_t size = seed == -big - 1 ? big : std::abs(seed);
  std::int32_t last = 161803398 - size;
  state_[55] = last;
  std::int32_t next = 1;
  for (int i = 1; i < 55; ++i) {
    const int place = 21 * i % 55;
    state_[place] = next;
    next = Difference(last, next);
    last = state_[place];
  }
  for (int round = 0; round < 4; ++round) {
    for (int i = 1; i < 56; ++i) state_[i] = Difference(state_[i], state_[1 + (i + 30) % 55]);
  }
  state_[56] = 0;
  state_[57] = 21;
}

Random& Random::Shared() {
  static Random shared(1);
  return shared;
}

Random& Random::OfDecoration() {
  static Random decoration(1);
  return decoration;
}

int Random::Next() {
  for (int place : {56, 57}) state_[place] = state_[place] >= 55 ? 1 : state_[place] + 1;
  std::int32_t& slot = state_[state_[56]];
  slot = Difference(slot, state_[state_[57]]);
  if (slot == big) --slot;
  return slot;
}

double Random::Real() { return Next() * (1.0 / big); }
int Random::Below(int end) { return end > 0 ? static_cast<int>(Real() * end) : 0; }
int Random::Between(int first, int end) {
  return static_cast<int>(first + static_cast<std::int64_t>(Real() * (static_cast<double>(end) - first)));
}
float Random::Between(float low, float high) {
  return low + (high - low) * static_cast<float>(Next() * (1.0 / (big - 1)));
}

Vec3 Random::InUnitSphere() {
  while (true) {
    const float x = Between(-1.0f, 1.0f), y = Between(-1.0f, 1.0f), z = Between(-1.0f, 1.0f);
    if (const Vec3 point{x, y, z}; Dot(point, point) <= 1) return point;
  }
}

Vec2 Random::InUnitDisc() {
  while (true) {
    const Vec2 point{Between(-1.0f, 1.0f), Between(-1.0f, 1.0f)};
    if (point.Length() <= 1) return point;
  }
}

}  // namespace base
