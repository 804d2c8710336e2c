#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"

namespace game {
class PaintBucketInMainMenuButtonView;
class WorldV3CountryFillView;

// What the home screen shows of the country that the player fills: how full it is, the gifts on the way, and his ball
// at the end of the colour. On the screen's top object, asleep while the screen is not shown.
class WorldV3HomeView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3CountryFillView> countryFillView;
  Ref<Picture> flag;
  Ref<Label> title, percentage;
  Ref<Rect> playerAvatar;  // in the country's area
  Ref<PaintBucketInMainMenuButtonView> paintBucketInMainMenuButtonView;

  void UpdateView(const WorldV3CountryModel& country, float progress);
  void SetPrizesEnabled(bool isEnabled);
};

}  // namespace game
