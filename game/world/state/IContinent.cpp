#include "game/world/state/IContinent.h"

#include <algorithm>
#include <cmath>

namespace game {
using base::Vec2;

Vec2 WayOnGlobe(Vec2 from, Vec2 to) { return {std::remainder(to.x - from.x, 360.0f), to.y - from.y}; }

static Vec2 CenterOf(const engine::Bounds& box) { return {box.Center().x, box.Center().y}; }

Vec2 IContinent::Middle() const { return WayOnGlobe({}, CenterOf(Bounds())); }
Vec2 IContinent::Nearest(Vec2 place) const {
  const engine::Bounds box = Bounds();
  const Vec2 middle = CenterOf(box), there = middle + WayOnGlobe(middle, place);
  return {std::clamp(there.x, box.low.x, box.high.x), std::clamp(there.y, box.low.y, box.high.y)};
}
bool IContinent::Contains(Vec2 place) const {
  constexpr float near = 1e-3f;
  return WayOnGlobe(Nearest(place), place).Length() < near;
}

}  // namespace game
