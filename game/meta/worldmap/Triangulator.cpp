/*
 * Splits a ring of points into triangles by ear clipping: it cuts off one outward corner after
 * another until two points are left. Area tells the direction of the ring.
 */
#include "game/meta/worldmap/Triangulator.h"

#include <numeric>

namespace game {
using base::Vec2;

namespace {
float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

bool InsideTriangle(Vec2 a, Vec2 b, Vec2 c, Vec2 point) {
  // Expects a counterclockwise triangle; points on its border count as inside.
  return Cross(c - b, point - b) >= 0 && Cross(b - a, point - a) >= 0 && Cross(a - c, point - c) >= 0;
}
}  // namespace

float Triangulator::Area() const {
  float twice = 0;
  // Sums a fan around point 0, positive for counterclockwise rings. A unit square gives 1 + 1,
  // halved to 1.
  for (std::size_t i = 2; i < polygon.size(); ++i) twice += Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]);
  return twice / 2;
}

// Whether the corner can be cut off: it points outwards, and no other point lies in it.
bool Triangulator::Snip(const Corner& corner, std::span<const int> order) const {
  const Vec2 a = polygon[corner.before], b = polygon[corner.here], c = polygon[corner.after];
  if (Cross(b - a, c - a) <= 0) return false;
  return std::ranges::none_of(order, [&](int other) {
    if (other == corner.before || other == corner.here || other == corner.after) return false;
    return InsideTriangle(a, b, c, polygon[other]);
  });
}

std::vector<int> Triangulator::Triangulate() const {
  std::vector<int> order(polygon.size()), triangles;
  std::iota(order.begin(), order.end(), 0);
  // Snip accepts only corners of a counterclockwise walk, so other rings are walked backwards.
  if (Area() <= 0) std::ranges::reverse(order);

  std::size_t at = 0, failed = 0;
  // A full round without a cut ends the loop, so a ring that crosses itself yields the triangles
  // found so far.
  while (order.size() > 2 && failed < order.size()) {
    const std::size_t count = order.size();
    at %= count;
    const Corner corner = {order[(at + count - 1) % count], order[at], order[(at + 1) % count]};
    if (!Snip(corner, order)) {
      ++at;
      ++failed;
      continue;
    }
    // Written in reverse, hence clockwise in the plane.
    triangles.insert(triangles.end(), {corner.after, corner.here, corner.before});
    order.erase(order.begin() + static_cast<std::ptrdiff_t>(at));
    failed = 0;
  }
  return triangles;
}

}  // namespace game
