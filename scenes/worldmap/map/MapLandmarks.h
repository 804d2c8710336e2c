#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/worldmap/WorldV3MapSights.h"

namespace scenes {

// What some countries are known for: pyramids, towers, a volcano. Coloured in those of the player, grey in others, and
// unseen on closed continents. All in one mesh, for the material "country".
class MapLandmarks {
 public:
  using Land = game::WorldV3MapSights::Land;
  MapLandmarks();

  engine::Mesh& Shown() const { return *mesh_; }
  void Paint(const game::WorldV3CountryModel& country, Land land);
  void Finish();  // after painting; nothing happens when all is as before

 private:
  struct Landmark {
    const game::WorldV3CountryModel* country;
    std::size_t first, end;  // vertices
    std::vector<int> triangles;
    std::vector<base::Color> colors;
    Land land = Land::Own;
  };
  std::vector<Landmark> all_;
  engine::Mesh* mesh_;  // lives as long as the game, as the countries do
  bool isChanged_ = true;
};

}  // namespace scenes
