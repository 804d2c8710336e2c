#pragma once
#include <array>
#include <vector>

#include "base/Maths.h"

namespace scenes {

// The outline of an island from above: an ellipse with bays and capes. The Y of its points is the map's Z.
class MapCoast {
 public:
  base::Vec2 middle;

  MapCoast(base::Vec2 middle, base::Vec2 half, float shape);       // `shape`: each number gives other bays
  void Hold(const std::vector<base::Vec2>& places, float radius);  // extends the island so that these places fit on it

  base::Vec2 At(float angle) const;                      // point of the coast in this direction, in radians
  float Inside(base::Vec2 point) const;                  // approximate distance to the coast; negative in the water
  bool Touches(const MapCoast& other, float gap) const;  // also true if closer than `gap`

 private:
  float Reach(float angle) const;
  static constexpr int steps = 64;
  std::array<float, steps> reach_;  // distance from the middle, for directions all round
};

// An island of the path, with room for the objects beside its levels. The islands have three and two levels in turn.
struct MapGround {
  int firstLevel, levels;
  MapCoast coast;
};
MapGround GroundOf(int island);  // counted from 0; negative islands are before the first level

}  // namespace scenes
