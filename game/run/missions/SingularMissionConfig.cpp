#include "game/run/missions/SingularMissionConfig.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <map>
#include <string_view>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/config/Config.h"
#include "game/common/config/MissionConfigs.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS(SingularMissionConfig, Event, Description, Minimum, Most)

std::string SingularMissionConfig::KeyOf(const char* value) const { return value + Event; }

int SingularMissionConfig::Progress() const {
  constexpr int most = 20;  // limits damaged values, so that the doubled target fits into an int
  return std::clamp(Preferences::GetInt(KeyOf(MissionProgressPrefKey)), 0, most);
}
void SingularMissionConfig::SetProgress(int turns) { Preferences::Set(KeyOf(MissionProgressPrefKey), turns); }

int SingularMissionConfig::TargetCount() const {
  if (!knownTarget_) knownTarget_ = Limit(Preferences::GetInt(KeyOf(MissionTargetCountPrefKey)));
  return *knownTarget_;
}
void SingularMissionConfig::SetTargetCount(int count) {
  Preferences::Set(KeyOf(MissionTargetCountPrefKey), count);
  knownTarget_ = count;
}

void SingularMissionConfig::DiscardProgress() {
  runtimeCurrentCount_.reset();
  knownTarget_.reset();
}
int SingularMissionConfig::CurrentCount() const {
  if (runtimeCurrentCount_) return *runtimeCurrentCount_;
  return std::max(Preferences::GetInt(KeyOf(MissionCurrentCountPrefKey)), 0);
}

int SingularMissionConfig::RewardAmount() const {
  const int limit = Config<SingularMissionsConfig>().MaxReward;
  const int amount = std::max(Reward, 75);
  return limit > 0 ? std::min(amount, limit) : amount;
}

int SingularMissionConfig::GetOverrideMinimumFromRemoteConfig() const {
  const SingularMissionsConfig& wanted = Config<SingularMissionsConfig>();
  const std::map<std::string_view, int> minimums = {{"BOUNCE_COUNT", wanted.BounceCountOverrideMinimum},
                                                    {"BREAK_PLATFORMS", wanted.BreakPlatformsOverrideMinimum},
                                                    {"COMPLETE_LEVELS", wanted.CompleteLevelsOverrideMinimum},
                                                    {"SCORE_POINTS", wanted.ScorePointsOverrideMinimum},
                                                    {"USE_BOOSTERS", wanted.UseBoostersOverrideMinimum}};
  const auto found = minimums.find(Event);
  return found == minimums.end() ? 0 : found->second;
}

int SingularMissionConfig::GetTargetCont(int minimum) const {
  constexpr std::int64_t most = std::numeric_limits<int>::max();
  return Limit(static_cast<int>(std::min(std::int64_t{minimum} << Progress(), most)));
}

void SingularMissionConfig::Initialize(int reward) {
  Reward = reward;
  if (const int minimum = GetOverrideMinimumFromRemoteConfig(); minimum > 0) Minimum = minimum;
  SetTargetCount(GetTargetCont(Minimum));
  SetCurrentCount(0);
  CommitProgress();
}

void SingularMissionConfig::CommitProgress() {
  if (!runtimeCurrentCount_) return;
  const bool complete = IsComplete();
  Preferences::Set(KeyOf(MissionCurrentCountPrefKey), *std::exchange(runtimeCurrentCount_, {}));
  if (complete) IncrementProgress();
}
void SingularMissionConfig::IncrementProgress() { SetProgress(Progress() + 1); }

void SingularMissionConfig::Reset() {
  DiscardProgress();
  for (const char* key : {MissionProgressPrefKey, MissionCurrentCountPrefKey, MissionTargetCountPrefKey}) {
    Preferences::Delete(KeyOf(key));
  }
}

std::string SingularMissionConfig::FormattedDescription() const {
  std::string text = Format(LocalizationManager::GetStringOr("MISSION_" + Event, Description), TargetCount());
  // False if the translation has a damaged placeholder.
  const bool isFilled = text.find_first_of("{}") == std::string::npos;
  if (TargetCount() != 1 || !isFilled) return text;
  if (text.ends_with("ies")) {
    for (std::size_t at = text.find("ies"); at != std::string::npos; at = text.find("ies", at))
      text.replace(at, 3, "y");
    return text;
  }
  while (text.ends_with('s')) text.pop_back();
  return text;
}

std::string SingularMissionConfig::Objective() const { return LocalizationManager::Capitals(FormattedDescription()); }

}  // namespace game
