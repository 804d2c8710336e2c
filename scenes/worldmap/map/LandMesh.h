#pragma once
#include <string>
#include <vector>

#include "game/meta/worldmap/WorldV3Outlines.h"

namespace engine {
class Mesh;
}

namespace scenes {

// The land of several countries in one mesh, for the materials "country" and, as its second part, "sea": the shallow
// water round their coasts.
class LandMesh {
 public:
  using Outline = game::WorldV3Outlines::Outline;
  LandMesh(std::string name, const std::vector<const Outline*>& countries);

  engine::Mesh& Shown() const { return *mesh_; }
  void Paint(const game::WorldV3CountryModel& country, base::Color color);
  void Finish();  // after painting; nothing happens when all colours are as before

 private:
  void Add(const Outline& country);
  void AddLand(const game::WorldV3Outlines::Ring& land, float height);
  void AddShore(const game::WorldV3Outlines::Ring& land);

  struct Range {
    const game::WorldV3CountryModel* country;
    std::size_t first, end;  // vertices
  };
  std::vector<Range> ranges_;
  engine::Mesh* mesh_;  // lives as long as the game, as the countries do
  bool isChanged_ = false;
};

}  // namespace scenes
