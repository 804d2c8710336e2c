#pragma once
#include <optional>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {

// A continent that has just opened, to be shown.
struct WorldV3PendingContinentUnlockModel {
  const WorldV3ContinentModel* continent = nullptr;
  int currentCount = 0, targetCount = 0;  // countries that the player had, and needed
};

// The player begins in one continent. The nearest next one opens when he owns a share of the open ones. Lies beside the
// WorldV3SimulationController.
class WorldV3ContinentSegmentationController : public KnownFromStart<WorldV3ContinentSegmentationController> {
 public:
  static bool IsActive();  // else all countries are open
  bool IsCountryUnlocked(const WorldV3CountryModel& country) const;
  std::vector<const WorldV3ContinentModel*> GetUnlockedContinents() const;  // in the order of their opening
  std::vector<const WorldV3CountryModel*> GetAllUnlockedCountries() const;
  std::vector<const WorldV3CountryModel*> GetAllLockedCountries() const;
  bool IsAllContinentsUnlocked() const;
  int GetCurrentCountryCount() const;  // of the player
  int GetTargetCountryCount() const;   // that he needs for the next one
  const WorldV3ContinentModel* GetNextUnlockableContinent() const;
  // The continent is none when it is not time; the counts are 0 when all are open. `canForce`: see below.
  WorldV3PendingContinentUnlockModel ShouldUnlockNextContinent(bool canForce);

  // When the player leaves a country's screen; at most one opens.
  std::optional<WorldV3PendingContinentUnlockModel> TryUnlockNextContinent(bool isCountryCompleted);
  void UnlockContinentAndSave(const WorldV3ContinentModel* continent);

  // ---- for tests by hand ----
  bool forceUnlockContinent = false;  // the next full country opens the next one
  void DEBUG_SetForceUnlockContinent(bool isForced) { forceUnlockContinent = isForced; }
  void DebugOwnAllCountriesUntilUnlockRequirementMet(bool minusOne);

 private:
  void OnCreated() override;
  void OnWorldCreated();
};

}  // namespace game
