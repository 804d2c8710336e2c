#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/worldmap/map/WorldV3MapSights.h"

namespace scenes {

// What some countries are known for: pyramids, towers, a volcano. Painted in those of the player, of the land's own
// colour in others, and unseen on closed continents. All in one mesh, for the material "country".
class MapLandmarks {
 public:
  using Land = game::WorldV3MapSights::Land;
  MapLandmarks();

  engine::Mesh& Shown() const { return *mesh_; }
  void Paint(const game::WorldV3CountryModel& country, Land land, base::Color ground);
  void StandOn(const game::WorldV3CountryModel& country, base::Color ground);  // unless it is the player's
  void Finish();  // after painting; nothing happens when all is as before

 private:
  struct Landmark {
    const game::WorldV3CountryModel* country = nullptr;
    std::size_t first = 0, end = 0;  // vertices
    std::vector<int> triangles = {};
    std::vector<base::Color> colors = {};
    std::vector<float> lights = {};
    Land land = Land::Own;
    base::Color ground = {};
  };
  void AddShadow(Landmark& landmark, base::Vec2 place, float size);

  std::vector<Landmark> all_;
  engine::Mesh* mesh_;  // lives as long as the game, as the countries do
  bool isChanged_ = true;
};

}  // namespace scenes
