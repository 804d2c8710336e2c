/*
 * Cuts a polygon into triangles by ear clipping: it walks round the border and cuts off one corner
 * at a time, until two points are left or a full round finds no corner to cut. The remaining
 * border is kept as links from each point to its neighbours. byX holds the same points sorted by
 * X, so that a corner is tested only against points within its own range of X. The corner test
 * assumes a counter-clockwise walk, so a clockwise polygon is walked backwards.
 */
#include "game/world/map/Triangulator.h"

#include <algorithm>
#include <numeric>

namespace game {
using base::Vec2;

namespace {
constexpr std::size_t Index(int place) { return static_cast<std::size_t>(place); }

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
}  // namespace

bool Triangulator::InsideTriangle(Vec2 a, Vec2 b, Vec2 c, Vec2 point) {
  return Cross(c - b, point - b) >= 0 && Cross(b - a, point - a) >= 0 && Cross(a - c, point - c) >= 0;
}

float Triangulator::Area() const {
  float twice = 0;
  // Adds up a fan of triangles around the first point. For the square (0,0), (1,0), (1,1), (0,1),
  // the two products are 1 and 1, so the area is 1.
  for (std::size_t i = 2; i < polygon_.size(); ++i)
    twice += Cross(polygon_[i - 1] - polygon_[0], polygon_[i] - polygon_[0]);
  return twice / 2;
}

// True if the corner can be cut off: it points outwards and contains no other point.
bool Triangulator::Snip(const Corner& corner, std::span<const int> byX) const {
  const Vec2 a = Point(corner.before), b = Point(corner.here), c = Point(corner.after);
  // A straight corner fails here as well as an inward one, so no triangle without area is cut.
  if (Cross(b - a, c - a) <= 0) return false;
  const auto [from, to] = std::minmax({a.x, b.x, c.x});
  const auto xOf = [this](int point) { return Point(point).x; };
  for (auto other = std::ranges::lower_bound(byX, from, {}, xOf); other != byX.end() && xOf(*other) <= to; ++other) {
    if (*other == corner.before || *other == corner.here || *other == corner.after) continue;
    const Vec2 point = Point(*other);
    // InsideTriangle counts the edges as inside, so a duplicate of a corner point would otherwise
    // block the cut.
    if (point == a || point == b || point == c) continue;  // shared point of several borders
    if (InsideTriangle(a, b, c, point)) return false;
  }
  return true;
}

std::vector<int> Triangulator::Triangulate() const {
  const int count = static_cast<int>(polygon_.size());
  if (count < 3) return std::vector<int>(3 * polygon_.size());
  std::vector<int> triangles, before(polygon_.size()), after(polygon_.size()), byX(polygon_.size());
  std::iota(byX.begin(), byX.end(), 0);
  std::ranges::sort(byX, {}, [this](int point) { return Point(point).x; });
  const bool isClockwise = Area() <= 0;
  // Adding count - 1 modulo count steps back by one: of 5 points, 3 leads to (3 + 4) % 5 = 2.
  const int step = isClockwise ? count - 1 : 1;
  for (int i = 0; i < count; ++i) {
    after[Index(i)] = (i + step) % count;
    before[Index(after[Index(i)])] = i;
  }
  int here = isClockwise ? count - 1 : 0;
  for (int left = count, failed = 0; left > 2 && failed < left;) {
    const Corner corner = {before[Index(here)], here, after[Index(here)]};
    if (!Snip(corner, byX)) {
      here = corner.after;
      ++failed;
      continue;
    }
    here = after[Index(corner.after)];  // skips the neighbour, which avoids long fans
    triangles.insert(triangles.end(), {corner.before, corner.here, corner.after});
    after[Index(corner.before)] = corner.after;
    before[Index(corner.after)] = corner.before;
    // Erasing keeps the rest sorted, which the binary search in Snip needs.
    byX.erase(std::ranges::find(byX, corner.here));
    --left;
    failed = 0;
  }
  // Corners were stored counter-clockwise, so reversing the whole list turns each triangle
  // clockwise and also puts the last one first.
  std::ranges::reverse(triangles);
  return triangles;
}

}  // namespace game
