#pragma once
#include <map>

#include "game/common/Game.h"
#include "game/world/map/WorldV3MapSights.h"
#include "scenes/world/map/LandMesh.h"

namespace scenes {

// All countries and the sea. While the camera is far from the map, the countries are one mesh with little detail;
// otherwise each continent has a mesh with more detail.
class MapLands : public engine::Component {
 public:
  using Land = game::WorldV3MapSights::Land;
  // Makes the meshes in the background; otherwise the first map opens slowly. Call it as soon as the tuning is loaded.
  static void Prepare();

  void Paint(const game::WorldV3CountryModel& country, Land land, const game::WorldV3PlayerModel* owner);
  void FinishPainting();
  void ShowFilling(const game::WorldV3CountryModel* country, float filled);
  void SetFilling(float filled, float flash);
  // Highlights a country that the player can choose: lifted, with a white edge and a pulsing light.
  void AddChoice(const game::WorldV3CountryModel& country, const game::WorldV3PlayerModel* owner);
  void EndChoice(const game::WorldV3CountryModel& country);
  void ShowOutline(const game::WorldV3ContinentModel& continent);  // shows a full glow round the continent
  void SetOutlineGlow(float glow);                                 // changes this glow: 0 to 1; 0 hides it

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override;
  engine::GameObject& AddMesh(LandMesh& mesh);
  base::Routine ShowChoice(base::Ref<engine::Renderer> land, const LandMesh::Outline* outline, base::Color color);

  base::Ref<engine::GameObject> far_, near_;
  base::Ref<engine::Renderer> filling_, outline_;
  std::map<const game::WorldV3CountryModel*, base::Ref<engine::Renderer>> choices_;
};

base::Color ColorOf(const game::WorldV3PlayerModel& rival);

}  // namespace scenes
