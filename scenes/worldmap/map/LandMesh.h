#pragma once
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/render/Mesh.h"
#include "game/meta/worldmap/map/WorldV3Outlines.h"

namespace scenes {

// Where one country ends another one begins: there is no coast.
class LandBorders {
 public:
  void Add(const game::WorldV3Outlines::Ring& land);
  bool Has(base::Vec2 from, base::Vec2 to) const;  // of a side of another land

 private:
  std::unordered_set<std::uint64_t> sides_;
};

// The land of several countries in one mesh, for the materials "country" and, as its second part, "sea": the shallow
// water round their coasts. Can be made on any thread; the rest is for the main one.
class LandMesh {
 public:
  using Outline = game::WorldV3Outlines::Outline;
  LandMesh(std::string name, const std::vector<const Outline*>& countries, const LandBorders& borders);

  engine::Mesh& Shown();  // it is drawn from the first Finish on
  void Paint(const game::WorldV3CountryModel& country, base::Color color);
  void Hide();    // the map is closed
  void Finish();  // after painting; nothing happens when all colours are as before

 private:
  void Add(const Outline& country, const LandBorders& borders);
  void AddLand(const game::WorldV3Outlines::Ring& land, const std::vector<bool>& isCoast, float height);
  void AddShore(const game::WorldV3Outlines::Ring& land, const std::vector<bool>& isCoast);

  struct Range {
    const game::WorldV3CountryModel* country;
    std::size_t first, end;  // vertices
  };
  std::vector<Range> ranges_;
  std::string name_;
  std::vector<engine::Mesh::Vertex> vertices_;  // until it is shown
  std::vector<int> faces_, shores_;             // the same
  base::Ref<engine::Mesh> mesh_;                // lives as long as the game, as the countries do
  bool isChanged_ = true;
};

}  // namespace scenes
