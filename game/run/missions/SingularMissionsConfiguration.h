#pragma once
#include <vector>

#include "base/Record.h"
#include "game/run/missions/SingularMissionConfig.h"

namespace game {

// The list of small missions, which the player completes one after another. After the last mission, the first one
// begins again. Each time a mission returns, its target doubles, up to a limit. One mission runs at a time.
class SingularMissionsConfiguration {
 public:
  static constexpr const char* CurrentMissionEventPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_EVENT;
  static constexpr const char* CurrentMissionIndexPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_INDEX;
  std::vector<SingularMissionConfig> Missions;  // at least one
  int firstReward = 75, rewardGrowth = 25;  // coins for the very first mission, and how many more for each later one
  static const base::Record& Fields();

  // The `Event` of the running mission; empty before the first.
  static std::string CurrentMissionEvent();
  static void SetCurrentMissionEvent(const std::string& missionEvent);
  static int CurrentMissionIndex();  // number of earlier missions
  static void SetCurrentMissionIndex(int index);

  SingularMissionConfig& GetCurrentMission();
  SingularMissionConfig& GetNextMission();                                   // starts the next mission and returns it
  SingularMissionConfig& InitializeMission(SingularMissionConfig& mission);  // starts this mission
  int CurrentIndex() const { return CurrentMissionIndex(); }
  int GetRewardValue() const;  // coins for the running mission; SingularMissionConfig::RewardAmount limits them
  void ResetAllMissions();

 private:
  SingularMissionConfig* FindRunning();
};

}  // namespace game
