#pragma once
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/rules/WorldV3CountryModel.h"

namespace game {

// The USA takes part as one country or as its states, as the configuration says. This brings a world into line that
// began the other way. Lies beside the WorldV3SimulationController.
class WorldV3UsaStatesAsCountriesController : public SingletonMB<WorldV3UsaStatesAsCountriesController> {
 public:
  // ---- placed by the author ----
  const WorldV3CountryModel* usa = WorldV3Atlas::Find("US");
  const WorldV3CountryModel* fallbackState = WorldV3Atlas::Find("US-CA");

  std::vector<const WorldV3CountryModel*> GetAllStates() const;  // that are countries now
  const WorldV3CountryModel& GetUserStateOrFallback() const;     // where the player lives, when that is known

  void SetActivated(
      bool inStates);  // before the world is loaded: the country that the player fills is one that is there
  void TryUpdateCurrentPlayerFillingCountry();  // the country that he fills is one that takes part
  void TryDetermineAccurateRegion();  // asks a service in the web, until it knows; nothing happens without states
  void OnWorldCreated();              // the world that was stored; by itself as soon as there is one

 private:
  void OnStart() override;
  void Divide();
  void Unite();

  bool isActivated_ = false, isAsking_ = false;
};

}  // namespace game
