#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/world/map/WorldV3MapSights.h"

namespace scenes {

// Landmarks of some countries: pyramids, towers, a volcano. Painted in the player's countries, in the land's colour in
// others, and invisible on closed continents. All in one mesh, for the material "country".
class MapLandmarks {
 public:
  using Land = game::WorldV3MapSights::Land;
  MapLandmarks();

  engine::Mesh& Shown() const { return *mesh_; }
  void Paint(const game::WorldV3CountryModel& country, Land land, base::Color ground);
  // Tells the landmarks of a country the new colour of its land. No effect on the player's countries.
  void StandOn(const game::WorldV3CountryModel& country, base::Color ground);
  void Finish();  // call it after painting; does nothing if nothing has changed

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
  engine::Mesh* mesh_;  // lives as long as the game, like the countries
  bool isChanged_ = true;
};

}  // namespace scenes
