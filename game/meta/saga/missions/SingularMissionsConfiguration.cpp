#include "game/meta/saga/missions/SingularMissionsConfiguration.h"

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {
using engine::Preferences;

constexpr const char* runningEventKey = PlayerPrefsKeys::SINGULAR_MISSION_EVENT;
constexpr const char* runningIndexKey = PlayerPrefsKeys::SINGULAR_MISSION_INDEX;

int SingularMissionsConfiguration::CurrentIndex() const { return Preferences::GetInt(runningIndexKey); }
int SingularMissionsConfiguration::GetRewardValue() const { return CurrentIndex() * 25 + 75; }

SingularMissionConfig* SingularMissionsConfiguration::FindRunning() {
  const auto found = std::ranges::find(Missions, Preferences::GetText(runningEventKey), &SingularMissionConfig::Event);
  return found == Missions.end() ? nullptr : &*found;
}

SingularMissionConfig& SingularMissionsConfiguration::InitializeMission(SingularMissionConfig& mission) {
  mission.Initialize(GetRewardValue());
  Preferences::Set(runningEventKey, mission.Event);
  return mission;
}

SingularMissionConfig& SingularMissionsConfiguration::GetCurrentMission() {
  SingularMissionConfig* running = FindRunning();
  if (!running) return InitializeMission(Missions.front());
  running->Reward = GetRewardValue();  // is not stored
  return *running;
}

SingularMissionConfig& SingularMissionsConfiguration::GetNextMission() {
  SingularMissionConfig* running = FindRunning();
  const bool isLast = !running || running == &Missions.back();
  Preferences::Set(runningIndexKey, CurrentIndex() + 1);
  return InitializeMission(isLast ? Missions.front() : *(running + 1));
}

void SingularMissionsConfiguration::ResetAllMissions() {
  for (SingularMissionConfig& mission : Missions) mission.Reset();
  Preferences::Set(runningIndexKey, 0);
  Preferences::Set(runningEventKey, std::string());
}

}  // namespace game
