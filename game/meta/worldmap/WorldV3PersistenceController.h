#pragma once
#include <string>

#include "base/Time.h"
#include "game/kits/AbstractPersistenceController.h"

namespace game {

// Where the player stands in the world map, apart from who owns what: small values in the preferences. Any number of
// these see the same values.
class WorldV3PersistenceController : public AbstractPersistenceController {
 public:
  int FtueGamesPlayed() const { return GetInt("FtueGamesPlayed"); }
  void SetFtueGamesPlayed(int games) { SetInt("FtueGamesPlayed", games); }
  bool IsFtueCompleted() const { return GetBool("IsFtueCompleted"); }
  void SetIsFtueCompleted(bool completed) { SetBool("IsFtueCompleted", completed); }
  bool IsInWorldCompletedMode() const { return GetBool("HasUserCompletedWorld"); }
  void SetIsInWorldCompletedMode(bool completed) { SetBool("HasUserCompletedWorld", completed); }

  std::string CurrentCountryCode() const { return GetString("CurrentCountryCode"); }  // empty: none yet
  void SetCurrentCountryCode(const std::string& code) { SetString("CurrentCountryCode", code); }
  float CurrentCountryProgress() const { return GetFloat("CurrentCountryProgress"); }  // 0 to 1
  void SetCurrentCountryProgress(float progress);
  int GamesPlayedSinceLastSimulationStep() const { return GetInt("GamesPlayedSinceLastSimulationStep"); }
  void SetGamesPlayedSinceLastSimulationStep(int games) { SetInt("GamesPlayedSinceLastSimulationStep", games); }

  base::Date LastClaimDate() const;  // UTC; now when there was none
  void SetLastClaimDate(base::Date date) { SetLong("LastClaimDate", date.UnixSeconds()); }

 private:
  std::string KeyPrefix() const override { return "WorldV3"; }
};

}  // namespace game
