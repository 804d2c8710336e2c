#pragma once
#include <vector>

#include "game/meta/saga/missions/SingularMissionConfig.h"

namespace game {

// The cycle of small missions, and which of them runs.
class SingularMissionsConfiguration {
 public:
  std::vector<SingularMissionConfig> Missions;  // at least one

  SingularMissionConfig& GetCurrentMission();
  SingularMissionConfig& GetNextMission();  // from now on the running one
  int CurrentIndex() const;                 // how many missions came before the running one
  void ResetAllMissions();

 private:
  int GetRewardValue() const;
  SingularMissionConfig* FindRunning();
  SingularMissionConfig& InitializeMission(SingularMissionConfig& mission);
};

}  // namespace game
