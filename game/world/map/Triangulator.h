#pragma once
#include <span>
#include <vector>

#include "base/Maths.h"

namespace game {

// Cuts a polygon into triangles. Thread-safe.
class Triangulator {
 public:
  explicit Triangulator(std::span<const base::Vec2> polygon) : polygon_(polygon) {}

  // Returns three indices for each triangle, always clockwise. The triangle that was cut last comes first. If the
  // polygon crosses itself, parts of it may get no triangles. A polygon of fewer than three points gives three zeros
  // for each point.
  std::vector<int> Triangulate() const;
  float Area() const;  // negative if the polygon runs clockwise
  // True inside a counter-clockwise triangle, including its edges.
  static bool InsideTriangle(base::Vec2 a, base::Vec2 b, base::Vec2 c, base::Vec2 point);

 private:
  struct Corner {
    int before, here, after;
  };
  base::Vec2 Point(int number) const { return polygon_[static_cast<std::size_t>(number)]; }
  bool Snip(const Corner& corner, std::span<const int> byX) const;

  std::span<const base::Vec2> polygon_;
};

}  // namespace game
