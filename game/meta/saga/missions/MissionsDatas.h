#pragma once
#include <functional>
#include <vector>

#include "game/meta/saga/missions/Mission.h"

namespace game {

// All missions, in the order in which they are offered, and which of them the player has completed.
class MissionsDatas {
 public:
  std::vector<Mission> allMissions;
  Mission debugMission;              // for testers; nobody is offered it
  int simultaneousMissionCount = 3;  // offered at once
  bool onePerRewardType = true;      // of those
  static const base::Record& Fields();

  using Missions = std::vector<Mission*>;
  Missions GetMultipleMission(int missionCount);  // the first ones, completed or not
  // The first ones that a player at this level number can play, or cannot play yet.
  Missions GetMultipleUncompletedMissions(int missionCount, int currentLevel, bool onePerRewardType);
  Missions GetMultipleNextLockedMissions(int missionCount, int currentLevel, bool onePerRewardType);
  Mission* GetMissionFromIndex(int index);  // null when there is none, as for the next
  Mission* GetMissionFromUniqueID(int uniqueID);
  int GetMissionIndexFromUniqueID(int uniqueID) const;  // 0 when there is none

  void LoadAllMissionsSaveState();
  void SetMissionCompletedFromGUID(int uniqueID);
  void SetMissionCompletedFromIndex(int index);
  void UncompleteAllMissionsWithRewardType(MissionRewardType type);
  void ResetAllSavedMissionDatas();
  void CompleteAllMissions();

 private:
  Missions Pick(int missionCount, bool onePerType, const std::function<bool(const Mission&)>& suits);
};

}  // namespace game
