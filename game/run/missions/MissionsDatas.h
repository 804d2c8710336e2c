#pragma once
#include <functional>
#include <vector>

#include "game/run/missions/Mission.h"

namespace game {

// All missions, in the order in which they are offered, and which of them are completed.
class MissionsDatas {
 public:
  std::vector<Mission> allMissions;
  Mission debugMission;              // for testers; never offered
  int simultaneousMissionCount = 3;  // number of missions offered at once
  bool onePerRewardType = true;      // offered missions have different rewards
  static const base::Record& Fields();

  using Missions = std::vector<Mission*>;
  Missions GetMultipleMission(int missionCount);  // the first missions, completed or not
  // The first missions that a player at `currentLevel` can play, and the first that are still locked.
  Missions GetMultipleUncompletedMissions(int missionCount, int currentLevel, bool onePerRewardType);
  Missions GetMultipleNextLockedMissions(int missionCount, int currentLevel, bool onePerRewardType);
  Mission* GetMissionFromUniqueID(int uniqueID);
  int GetMissionIndexFromUniqueID(int uniqueID) const;  // 0 if there is none

  void LoadAllMissionsSaveState();
  void SetMissionCompletedFromGUID(int uniqueID);
  void UncompleteAllMissionsWithRewardType(MissionRewardType type);
  void ResetAllSavedMissionDatas();
  void CompleteAllMissions();

  // ---- for callers outside this game ----
  Mission* GetMissionFromIndex(int index);  // null if there is none
  void SetMissionCompletedFromIndex(int index);

 private:
  Missions Pick(int missionCount, bool onePerType, const std::function<bool(const Mission&)>& suits);
};

}  // namespace game
