#pragma once
#include <vector>

#include "base/Random.h"
#include "scenes/home/sagamap/MapCoast.h"
#include "scenes/home/sagamap/MapSculptor.h"

namespace scenes {

// Plants trees, stones and flowers where they neither block the path nor hide a level.
class MapGarden {
 public:
  MapGarden(MapSculptor& sculptor, const MapGround& ground, int seed);

  void Keep(base::Vec2 at, float radius);                        // reserves a place for another object
  void Plant(const MapCoast& coast, int trees, float blossoms);  // `blossoms`: the share of flowering trees, 0 to 1

 private:
  bool IsFree(base::Vec2 at, float radius) const;
  bool HidesLevel(base::Vec2 at, float size) const;
  // `nearest`: 0 to 1; a larger value leaves out more of the middle.
  base::Vec2 Anywhere(const MapCoast& coast, float nearest);
  void AddTree(base::Vec2 at, float size, bool blossoms);
  void AddSmall(const MapCoast& coast, int index);

  struct Taken {
    base::Vec2 at;
    float radius;
  };
  MapSculptor& sculptor_;
  base::Random random_;
  std::vector<base::Vec2> levels_, beside_;
  std::vector<Taken> taken_;
};

}  // namespace scenes
