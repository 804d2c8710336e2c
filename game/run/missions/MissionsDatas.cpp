#include "game/run/missions/MissionsDatas.h"

#include <algorithm>
#include <set>

#include "base/Log.h"
#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/PrefsDates.h"

namespace game {
RECORD_FIELDS(MissionsDatas, simultaneousMissionCount, onePerRewardType, debugMission, allMissions)

static std::string CompletedKey(const Mission& mission) {
  return Format("{}{}", PlayerPrefsKeys::MISSION_COMPLETED_PREFIX, mission.uniqueID);
}
static void Complete(Mission& mission) {
  mission.completed = true;
  PrefsDates::WriteBinary(CompletedKey(mission), Date::UtcNow().UnixSeconds());
}
static void Uncomplete(Mission& mission) {
  mission.completed = false;
  Preferences::Delete(CompletedKey(mission));
}

// ---- selecting missions ----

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

static void LogShortage(const char* message, int missionCount, int currentLevel, bool onePerRewardType) {
  LogInfo("[MissionsDatas] {}{} | currentLevel: {} | onePerRewardType: {}", message, missionCount, currentLevel,
          onePerRewardType ? "True" : "False");
}

MissionsDatas::Missions MissionsDatas::GetMultipleUncompletedMissions(int missionCount, int currentLevel,
                                                                      bool onePerType) {
  const bool anyLevel = Config<KWZMissionConfig>().IgnoreUnlockedAtLevel;
  const Missions picked = Pick(missionCount, onePerType, [&](const Mission& mission) {
    return !mission.completed && (anyLevel || mission.unlockedAtLevel <= currentLevel);
  });
  constexpr const char* shortage = "Not enough missions for the parameters entered => missionCount: ";
  if (std::ssize(picked) < missionCount) LogShortage(shortage, missionCount, currentLevel, onePerType);
  return picked;
}

MissionsDatas::Missions MissionsDatas::GetMultipleNextLockedMissions(int missionCount, int currentLevel,
                                                                     bool onePerType) {
  const Missions picked = Pick(missionCount, onePerType, [&](const Mission& mission) {
    return !mission.completed && mission.unlockedAtLevel > currentLevel;
  });
  constexpr const char* shortage = "Not enough locked missions for the parameters entered => missionCount: ";
  if (std::ssize(picked) < missionCount) LogShortage(shortage, missionCount, currentLevel, onePerType);
  return picked;
}

Mission* MissionsDatas::GetMissionFromIndex(int index) {
  if (index >= 0 && index < std::ssize(allMissions)) return &allMissions[static_cast<std::size_t>(index)];
  LogWarning("[MissionsDatas] Mission not found with index => {}", index);
  return nullptr;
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

// ---- completed missions ----

void MissionsDatas::LoadAllMissionsSaveState() {
  for (Mission& mission : allMissions) mission.completed = Preferences::Has(CompletedKey(mission));
}

void MissionsDatas::SetMissionCompletedFromGUID(int uniqueID) {
  const auto found = std::ranges::find(allMissions, uniqueID, &Mission::uniqueID);
  if (found == allMissions.end()) {
    return LogWarning("[MissionsDatas] Saving not possible! Mission not found with GUID => {}", uniqueID);
  }
  Complete(*found);
}

void MissionsDatas::SetMissionCompletedFromIndex(int index) {
  if (index < 0 || index >= std::ssize(allMissions)) {
    return LogWarning("[MissionsDatas] Cannot save outside of allMission list range");
  }
  Complete(allMissions[static_cast<std::size_t>(index)]);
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

void MissionsDatas::CompleteAllMissions() {
  std::ranges::for_each(allMissions, Complete);
  LogInfo("[MissionsDatas] All Missions Forced Complete");
}

}  // namespace game
