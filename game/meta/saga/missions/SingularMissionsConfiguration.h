#pragma once
#include <vector>

#include "game/meta/saga/missions/SingularMissionConfig.h"

namespace game {

// The cycle of small missions, and which of them is running.
class SingularMissionsConfiguration {
 public:
  static constexpr const char* CurrentMissionEventPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_EVENT;
  static constexpr const char* CurrentMissionIndexPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_INDEX;
  std::vector<SingularMissionConfig> Missions;  // at least one

  static std::string CurrentMissionEvent();  // of the running mission; empty before the first
  static void SetCurrentMissionEvent(const std::string& missionEvent);
  static int CurrentMissionIndex();  // number of earlier missions
  static void SetCurrentMissionIndex(int index);

  SingularMissionConfig& GetCurrentMission();
  SingularMissionConfig& GetNextMission();                                   // makes the next mission the running one
  SingularMissionConfig& InitializeMission(SingularMissionConfig& mission);  // starts it with a new turn
  int CurrentIndex() const { return CurrentMissionIndex(); }
  int GetRewardValue() const;  // coins for the running mission, before limits
  void ResetAllMissions();

 private:
  SingularMissionConfig* FindRunning();
};

}  // namespace game
