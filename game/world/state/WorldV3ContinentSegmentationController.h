#pragma once
#include <optional>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {

// A continent that can open now, or has just opened.
struct WorldV3PendingContinentUnlockModel {
  const WorldV3ContinentModel* continent = nullptr;
  int currentCount = 0, targetCount = 0;  // the player's countries, and the required number
};

// The player begins in one continent. When the player owns enough of the open countries, the closed continent nearest
// to the latest open one opens. Place it on the object of WorldV3SimulationController.
class WorldV3ContinentSegmentationController : public KnownFromStart<WorldV3ContinentSegmentationController> {
 public:
  static bool IsActive();                                         // false: all countries are open
  static Ref<WorldV3ContinentSegmentationController> IfActive();  // null: all countries are open
  bool IsCountryUnlocked(const WorldV3CountryModel& country) const;
  std::vector<const WorldV3ContinentModel*> GetUnlockedContinents() const;  // in the order of their opening
  std::vector<const WorldV3CountryModel*> GetAllUnlockedCountries() const;
  bool IsAllContinentsUnlocked() const;
  int GetCurrentCountryCount() const;  // owned by the player
  int GetTargetCountryCount() const;   // required for the next continent; all countries if every continent is open
  const WorldV3ContinentModel* GetNextUnlockableContinent() const;
  // `continent` is null if the player has too few countries. Counts are 0 if all continents are open. `canForce`: if
  // forceUnlockContinent is set, gives the player countries, and returns the next continent in any case.
  WorldV3PendingContinentUnlockModel ShouldUnlockNextContinent(bool canForce);

  // Call it with true once for each country that the player has won: opens at most one continent. With false, it does
  // nothing.
  std::optional<WorldV3PendingContinentUnlockModel> TryUnlockNextContinent(bool isCountryCompleted);
  void UnlockContinentAndSave(const WorldV3ContinentModel* continent);

  // ---- for testers ----
  bool forceUnlockContinent = false;  // each full country opens the next continent
  void DebugOwnAllCountriesUntilUnlockRequirementMet(bool minusOne);

  // ---- for callers outside this game ----
  std::vector<const WorldV3CountryModel*> GetAllLockedCountries() const;
  void DEBUG_SetForceUnlockContinent(bool isForced) { forceUnlockContinent = isForced; }

 private:
  void OnCreated() override;
  void OnWorldCreated();
};

}  // namespace game
