#pragma once
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/rules/WorldV3CountryModel.h"

namespace game {

// The configuration treats the USA as one country or as its states. This class converts a stored world when that
// changes. Belongs on the object of WorldV3SimulationController.
class WorldV3UsaStatesAsCountriesController : public SingletonMB<WorldV3UsaStatesAsCountriesController> {
 public:
  // ---- set in the scene ----
  const WorldV3CountryModel* usa = WorldV3Atlas::Find("US");
  const WorldV3CountryModel* fallbackState = WorldV3Atlas::Find("US-CA");

  std::vector<const WorldV3CountryModel*> GetAllStates() const;  // that are active countries
  const WorldV3CountryModel& GetUserStateOrFallback() const;     // the player's state, if known

  void SetActivated(bool inStates);             // call before the world is loaded: replaces an inactive current country
  void TryUpdateCurrentPlayerFillingCountry();  // replaces an inactive current country
  void TryDetermineAccurateRegion();  // asks a web service until the region is known; does nothing without states
  void OnWorldCreated();              // converts the stored world; called automatically

 private:
  void OnStart() override;
  void Divide();
  void Unite();

  bool isActivated_ = false, isAsking_ = false;
};

}  // namespace game
