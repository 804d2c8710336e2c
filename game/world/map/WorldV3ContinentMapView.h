#pragma once
#include <vector>

#include "base/Event.h"
#include "base/Routine.h"
#include "game/common/Game.h"
#include "game/world/WorldV3WorldOpenModel.h"

namespace game {
class Confetti;
class WorldV3ContinentHudView;
class WorldV3CountryView;
class WorldV3MapView;

// Continents on the map of the world: shows which are closed, and how they open. Add this component to the object of
// WorldV3MapView, which calls it.
class WorldV3ContinentMapView : public Component {
 public:
  // ---- set in the scene ----
  Ref<WorldV3MapView> mapView;
  Ref<WorldV3ContinentHudView> continentHudView;
  Ref<Group> banner;  // announces an opened continent
  Ref<Label> bannerTitleText;
  Ref<Confetti> confettiScreenspace;
  std::vector<Ref<GameObject>> cloudDecorations;  // hidden while a continent opens
  Ref<Sound> sound;
  Vec2 mapCenterPosition;  // longitude and latitude; countries of an opened continent light up from here outwards
  float continentUnlockStaggerDelay = 0.05f;  // seconds between two countries

  WorldV3WorldOpenModel WorldOpenModel;  // set it before UpdateView
  Event<> ContinentUnlockFinish;

  void UpdateView();
  void ShowHud();  // shows the bar without animation; hides it if continents are disabled
  // Flies the flag of a new country into the bar. Then shows how WorldOpenModel.unlockContinent opens, if set.
  Routine TryPlayContinentProgressAndUnlockAnimation(const WorldV3CountryView* country, bool hideAfter);
  Routine PlayContinentUnlock(WorldV3PendingContinentUnlockModel pending);           // the whole celebration
  Routine PlayContinentUnlockAnimation(WorldV3PendingContinentUnlockModel pending);  // only lights up the countries
  void SetContinentHudToCurrent();
};

}  // namespace game
