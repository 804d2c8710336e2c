#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"

namespace game {
class Confetti;
class WorldV3ContinentHudView;
class WorldV3CountryView;
class WorldV3MapView;

// Continents on the map of the world: which are closed, and how one opens. Lies beside the WorldV3MapView, which says
// when.
class WorldV3ContinentMapView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3MapView> mapView;
  Ref<WorldV3ContinentHudView> continentHudView;
  Ref<Group> banner;  // says which one has opened
  Ref<Label> bannerTitleText;
  Ref<Confetti> confettiScreenspace;
  std::vector<Ref<GameObject>> cloudDecorations;  // out of the way while one opens
  Ref<Sound> sound;
  Vec2 mapCenterPosition;  // longitude and latitude: from there outwards the countries of a new one light up
  float continentUnlockStaggerDelay = 0.05f;  // from one of them to the next, in seconds

  WorldV3WorldOpenModel WorldOpenModel;  // set it before UpdateView
  Event<> ContinentUnlockFinish;

  void UpdateView();
  void ShowHud();  // at once, as the rest of the interface; it is away while continents do not matter
  // The flag of a new country flies into the bar; then the next continent opens, if it is the one that was missing.
  Routine TryPlayContinentProgressAndUnlockAnimation(const WorldV3CountryView* country, bool hideAfter);
  Routine PlayContinentUnlock(WorldV3PendingContinentUnlockModel pending);           // from its tick to its name
  Routine PlayContinentUnlockAnimation(WorldV3PendingContinentUnlockModel pending);  // only its countries light up
  void SetContinentHudToCurrent();
};

}  // namespace game
