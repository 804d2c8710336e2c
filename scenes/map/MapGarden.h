#pragma once
#include <vector>

#include "base/Random.h"
#include "scenes/map/MapCoast.h"
#include "scenes/map/MapSculptor.h"

namespace scenes {

// Plants trees, stones and flowers where they leave the path and the levels free and in sight.
class MapGarden {
 public:
  MapGarden(MapSculptor& sculptor, const MapGround& ground, int seed);

  void Keep(base::Vec2 at, float radius);                        // for something else
  void Plant(const MapCoast& coast, int trees, float blossoms);  // so much of them blossoms: 0 to 1

 private:
  bool IsFree(base::Vec2 at, float radius) const;
  bool HidesLevel(base::Vec2 at, float size) const;
  base::Vec2 Anywhere(const MapCoast& coast, float nearest);  // to its middle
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
