#pragma once
#include <vector>

#include "game/meta/saga/missions/SingularMissionConfig.h"

namespace game {

// The cycle of small missions, and which of them runs.
class SingularMissionsConfiguration {
 public:
  static constexpr const char* CurrentMissionEventPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_EVENT;
  static constexpr const char* CurrentMissionIndexPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_INDEX;
  std::vector<SingularMissionConfig> Missions;  // at least one

  static std::string CurrentMissionEvent();  // of the running one; empty before the first
  static void SetCurrentMissionEvent(const std::string& missionEvent);
  static int CurrentMissionIndex();  // how many missions came before the running one
  static void SetCurrentMissionIndex(int index);

  SingularMissionConfig& GetCurrentMission();
  SingularMissionConfig& GetNextMission();                                   // from now on the running one
  SingularMissionConfig& InitializeMission(SingularMissionConfig& mission);  // the running one begins a new turn
  int CurrentIndex() const { return CurrentMissionIndex(); }
  int GetRewardValue() const;  // coins for the running one, before the limits
  void ResetAllMissions();

 private:
  SingularMissionConfig* FindRunning();
};

}  // namespace game
