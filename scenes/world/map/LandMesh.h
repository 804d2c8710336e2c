#pragma once
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/render/Mesh.h"
#include "game/world/map/WorldV3Outlines.h"

namespace scenes {

// The borders between countries, which have no coast.
class LandBorders {
 public:
  void Add(const game::WorldV3Outlines::Ring& land);
  bool Has(base::Vec2 from, base::Vec2 to) const;  // true if another country has this side

 private:
  std::unordered_set<std::uint64_t> sides_;
};

// The land of several countries in one mesh, for the material "country". The second submesh is the shallow water round
// their coasts, for the material "sea". The constructor is thread-safe; all else is for the main thread.
class LandMesh {
 public:
  using Outline = game::WorldV3Outlines::Outline;
  LandMesh(std::string name, const std::vector<const Outline*>& countries, const LandBorders& borders);

  engine::Mesh& Shown();  // drawn from the first Finish on
  void Paint(const game::WorldV3CountryModel& country, base::Color color);
  void Hide();    // frees the memory on the graphics card; call it when the map closes
  void Finish();  // call it after painting; does nothing if no colour has changed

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
  std::vector<engine::Mesh::Vertex> vertices_;  // until the mesh is shown
  std::vector<int> faces_, shores_;             // until the mesh is shown
  base::Ref<engine::Mesh> mesh_;                // lives as long as the game, like the countries
  bool isChanged_ = true;
};

}  // namespace scenes
