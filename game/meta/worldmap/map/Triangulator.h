#pragma once
#include <span>
#include <vector>

#include "base/Maths.h"

namespace game {

// Cuts a polygon into triangles. Works on any thread.
class Triangulator {
 public:
  explicit Triangulator(std::span<const base::Vec2> polygon) : polygon_(polygon) {}

  // Three corners each, by their numbers in the polygon; clockwise whatever way the polygon runs, the last cut first.
  // Where it crosses itself, a part of it may stay open. Each point of a polygon that has less than three gives a
  // triangle without any area.
  std::vector<int> Triangulate() const;
  float Area() const;  // below 0 when the polygon runs clockwise
  // Of a triangle that runs counter-clockwise; its edges belong to it.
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
