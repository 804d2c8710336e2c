#include "game/run/missions/SingularMissionsConfiguration.h"

#include <algorithm>

#include "engine/platform/Preferences.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(SingularMissionsConfiguration, firstReward, rewardGrowth, Missions)

std::string SingularMissionsConfiguration::CurrentMissionEvent() {
  return Preferences::GetText(CurrentMissionEventPrefKey);
}
void SingularMissionsConfiguration::SetCurrentMissionEvent(const std::string& missionEvent) {
  Preferences::Set(CurrentMissionEventPrefKey, missionEvent);
}
int SingularMissionsConfiguration::CurrentMissionIndex() {
  constexpr int most = 1'000'000;  // limits damaged values
  return std::clamp(Preferences::GetInt(CurrentMissionIndexPrefKey), 0, most);
}
void SingularMissionsConfiguration::SetCurrentMissionIndex(int index) {
  Preferences::Set(CurrentMissionIndexPrefKey, index);
}

int SingularMissionsConfiguration::GetRewardValue() const { return firstReward + CurrentIndex() * rewardGrowth; }

SingularMissionConfig* SingularMissionsConfiguration::FindRunning() {
  const auto found = std::ranges::find(Missions, CurrentMissionEvent(), &SingularMissionConfig::Event);
  return found == Missions.end() ? nullptr : &*found;
}

SingularMissionConfig& SingularMissionsConfiguration::InitializeMission(SingularMissionConfig& mission) {
  mission.Initialize(GetRewardValue());
  SetCurrentMissionEvent(mission.Event);
  return mission;
}

SingularMissionConfig& SingularMissionsConfiguration::GetCurrentMission() {
  SingularMissionConfig* running = FindRunning();
  if (!running) return InitializeMission(Missions.front());
  running->Reward = GetRewardValue();  // the reward is not stored
  return *running;
}

SingularMissionConfig& SingularMissionsConfiguration::GetNextMission() {
  SingularMissionConfig* running = FindRunning();
  const bool isLast = !running || running == &Missions.back();
  SetCurrentMissionIndex(CurrentIndex() + 1);
  return InitializeMission(isLast ? Missions.front() : *(running + 1));
}

void SingularMissionsConfiguration::ResetAllMissions() {
  for (SingularMissionConfig& mission : Missions) mission.Reset();
  SetCurrentMissionIndex(0);
  SetCurrentMissionEvent("");
}

}  // namespace game
