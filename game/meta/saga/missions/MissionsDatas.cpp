#include "game/meta/saga/missions/MissionsDatas.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "game/config/MissionConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"

namespace game {
RECORD_FIELDS(MissionsDatas, simultaneousMissionCount, onePerRewardType, allMissions)

static std::string CompletedKey(const Mission& mission) {
  return Format("{}{}", PlayerPrefsKeys::MISSION_COMPLETED_PREFIX, mission.uniqueID);
}
static void Uncomplete(Mission& mission) {
  mission.completed = false;
  Preferences::Delete(CompletedKey(mission));
}

// ---- picking ----

MissionsDatas::Missions MissionsDatas::Pick(int missionCount, bool onePerType,
                                            const std::function<bool(const Mission&)>& suits) {
  Missions picked;
  std::set<MissionRewardType> types;
  for (Mission& mission : allMissions) {
    if (std::ssize(picked) >= missionCount) break;
    if (suits(mission) && (!onePerType || types.insert(mission.rewardType).second)) picked.push_back(&mission);
  }
  return picked;
}

MissionsDatas::Missions MissionsDatas::GetMultipleMission(int missionCount) {
  return Pick(missionCount, false, [](const Mission&) { return true; });
}

static void LogShortage(const char* what, int missionCount, int currentLevel, bool onePerRewardType) {
  LogInfo(
      "[MissionsDatas] Not enough {} for the parameters entered => missionCount: {} | currentLevel: {} | "
      "onePerRewardType: {}",
      what, missionCount, currentLevel, onePerRewardType ? "True" : "False");
}

MissionsDatas::Missions MissionsDatas::GetMultipleUncompletedMissions(int missionCount, int currentLevel,
                                                                      bool onePerType) {
  const bool anyLevel = Config<KWZMissionConfig>().IgnoreUnlockedAtLevel;
  const Missions picked = Pick(missionCount, onePerType, [&](const Mission& mission) {
    return !mission.completed && (anyLevel || mission.unlockedAtLevel <= currentLevel);
  });
  if (std::ssize(picked) < missionCount) LogShortage("missions", missionCount, currentLevel, onePerType);
  return picked;
}

MissionsDatas::Missions MissionsDatas::GetMultipleNextLockedMissions(int missionCount, int currentLevel,
                                                                     bool onePerType) {
  const Missions picked = Pick(missionCount, onePerType, [&](const Mission& mission) {
    return !mission.completed && mission.unlockedAtLevel > currentLevel;
  });
  if (std::ssize(picked) < missionCount) LogShortage("locked missions", missionCount, currentLevel, onePerType);
  return picked;
}

Mission* MissionsDatas::GetMissionFromUniqueID(int uniqueID) {
  const auto found = std::ranges::find(allMissions, uniqueID, &Mission::uniqueID);
  if (found != allMissions.end()) return &*found;
  LogWarning("[MissionsDatas] GetMission not possible! Mission not found with GUID => {}", uniqueID);
  return nullptr;
}

int MissionsDatas::GetMissionIndexFromUniqueID(int uniqueID) const {
  const auto found = std::ranges::find(allMissions, uniqueID, &Mission::uniqueID);
  return found == allMissions.end() ? 0 : static_cast<int>(found - allMissions.begin());
}

// ---- what is completed ----

void MissionsDatas::LoadAllMissionsSaveState() {
  for (Mission& mission : allMissions) mission.completed = Preferences::Has(CompletedKey(mission));
}

void MissionsDatas::SetMissionCompletedFromGUID(int uniqueID) {
  const auto found = std::ranges::find(allMissions, uniqueID, &Mission::uniqueID);
  if (found == allMissions.end()) {
    return LogWarning("[MissionsDatas] Saving not possible! Mission not found with GUID => {}", uniqueID);
  }
  found->completed = true;
  PrefsDates::WriteBinary(CompletedKey(*found), Date::UtcNow().UnixSeconds());
}

void MissionsDatas::UncompleteAllMissionsWithRewardType(MissionRewardType type) {
  for (Mission& mission : allMissions) {
    if (mission.completed && mission.rewardType == type) Uncomplete(mission);
  }
}

void MissionsDatas::ResetAllSavedMissionDatas() {
  std::ranges::for_each(allMissions, Uncomplete);
  LogInfo("[MissionsDatas] Deleted all saved datas");
}

}  // namespace game
