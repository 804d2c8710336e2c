#pragma once
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3MapSights.h"
#include "game/meta/worldmap/WorldV3PickableCountries.h"
#include "game/meta/worldmap/WorldV3WorldOpenModel.h"

namespace game {

// Draws the map of the world anew whenever it opens or a country changes hands, and plays what the player shall see
// first: a country that is taken, a continent that opens, the countries to choose from. Lies on the map's object.
class WorldV3MapView : public Component {
 public:
  // ---- placed by the author ----
  Ref<WorldV3MapSights> sights;
  Ref<WorldV3CameraController> camera;
  WorldV3CameraController::Margins aroundChoice, aroundCountry;  // of the marks there

  void UpdateView(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel);
  const WorldV3Countries& ChoosableCountries() const { return choosablePlayerCountries_; }
  bool IsChoiceInSight() const;  // one of them is enough
  void LookAtChoice();           // flies to where all of them are seen
  void HidePickIndicatorsExceptFor(const WorldV3CountryModel& country);

 private:
  void PaintWorld(const WorldV3ContinentModel* shownAsLocked);
  void Browse(const WorldV3CountryModel* playerCountry, const WorldV3WorldOpenModel& openModel);
  void ShowOwners(bool popUp);
  void ShowProgress(const WorldV3CountryModel* filling);
  void ShowFlags(const WorldV3CountryModel* taken, const WorldV3WorldOpenModel& openModel);
  void ShowContinentProgress(const WorldV3WorldOpenModel& openModel);
  Routine Choose(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel);
  Routine KeepChoiceInSight();
  std::vector<Vec2> AroundChoice(const WorldV3CountryModel* taken) const;
  Routine Reward(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel);
  Routine PlayCountryUnlockAnimation(const WorldV3CountryModel* country);
  Routine PlayContinentProgress(const WorldV3CountryModel* taken, WorldV3WorldOpenModel openModel);
  Routine PlayContinentUnlock(WorldV3PendingContinentUnlockModel unlock);
  Routine LightUp(const WorldV3ContinentModel* continent);
  void ShowControls(bool isShown);
  void Frame(const WorldV3CountryModel& country);  // with what lies round it

  WorldV3Countries choosablePlayerCountries_;
  std::vector<Vec2> aroundChosen_;  // them, and where he comes from
};

}  // namespace game
