#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"

namespace game {
class WorldV3CountryFillView;

// What the home screen shows of the country that the player fills. On the screen's top object, asleep while the screen
// is not shown.
class WorldV3HomeView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<Picture> flag;
  Ref<Label> title, percentage, level;
  Ref<Button> play, world;  // the next level; the map of the world, where there is one

  void UpdateView(const WorldV3CountryModel& country, float progress);

 private:
  void OnCreated() override;
};

}  // namespace game
