#pragma once
#include <array>
#include <vector>

#include "base/Maths.h"

namespace scenes {

// The outline of an island, from above: an ellipse with bays and capes. The Y of its points is the way along Z.
class MapCoast {
 public:
  base::Vec2 middle;

  MapCoast(base::Vec2 middle, base::Vec2 half, float shape);       // any number: another one, other bays
  void Hold(const std::vector<base::Vec2>& places, float radius);  // grows where these do not fit on it

  base::Vec2 At(float angle) const;                      // radians
  float Inside(base::Vec2 point) const;                  // about how far it is to the coast; negative in the water
  bool Touches(const MapCoast& other, float gap) const;  // or comes nearer than that

 private:
  float Reach(float angle) const;
  static constexpr int steps = 64;
  std::array<float, steps> reach_;  // from the middle, all round
};

// The islands of the path. They hold three and two levels in turn, and what stands beside them.
struct MapGround {
  int firstLevel, levels;
  MapCoast coast;
};
MapGround GroundOf(int island);  // counted from 0; negative ones lie before the first level

}  // namespace scenes
