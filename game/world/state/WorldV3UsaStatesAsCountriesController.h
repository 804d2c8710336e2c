#pragma once
#include "game/common/helpers/SingletonMB.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {

// The configuration treats the USA as one country or as its states. This class converts a stored world when that
// changes. Add this component to the object of WorldV3SimulationController.
class WorldV3UsaStatesAsCountriesController : public SingletonMB<WorldV3UsaStatesAsCountriesController> {
 public:
  // ---- set in the scene ----
  const WorldV3CountryModel* usa = nullptr;            // null: US
  const WorldV3CountryModel* fallbackState = nullptr;  // null: US-CA

  std::vector<const WorldV3CountryModel*> GetAllStates() const;  // that are active countries
  // Returns the player's state if it is known, otherwise `fallbackState`.
  const WorldV3CountryModel* GetUserStateOrFallback() const;

  // `inStates`: the states are countries. Call before the world is loaded. If the player's current country is not
  // active any more, another one replaces it.
  void SetActivated(bool inStates);
  void TryUpdateCurrentPlayerFillingCountry();  // replaces the player's current country if it is not active any more
  // Asks a web service for the player's region if it is not known yet. Does nothing if the USA is one country.
  void TryDetermineAccurateRegion();
  // Stores the answer. If the player has only just begun in `fallbackState`, moves the player to the found state,
  // unless a rival owns it.
  void OnRegionFound(const std::string& name);
  // Converts the owners of countries in the stored world; called automatically. WorldV3QuestController itself ends a
  // quest in a country that is not active any more.
  void OnWorldCreated();

 private:
  void OnCreated() override;  // also called for an inactive component
  // Null if the atlas lacks them. The first levels never need the atlas, so it is not read before the first call.
  const WorldV3CountryModel* Usa() const { return usa ? usa : WorldV3Atlas::Find("US"); }
  const WorldV3CountryModel* FallbackState() const {
    return fallbackState ? fallbackState : WorldV3Atlas::Find("US-CA");
  }
  void Divide();
  void Unite();

  bool isActivated_ = false, isAsking_ = false;
};

}  // namespace game
