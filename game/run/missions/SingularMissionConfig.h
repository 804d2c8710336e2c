#pragma once
#include <algorithm>
#include <optional>
#include <string>

#include "base/Record.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace game {

// A small mission, such as "Break 25 platforms". The missions follow each other in a cycle. Whenever a mission returns,
// its next turn begins: its target is now twice the last one, but never above `Most`. The progress is stored under the
// mission's event. Progress in a level counts when the level is won.
class SingularMissionConfig {
 public:
  SingularMissionConfig() = default;
  SingularMissionConfig(std::string event, std::string description, int minimum = 0, int most = 0)
      : Event(std::move(event)), Description(std::move(description)), Minimum(minimum), Most(most) {}

  std::string Event;        // the event that is counted, such as a broken platform
  std::string Description;  // with {0} for the target; used if no text has the key "MISSION_" + Event
  int Minimum = 0;          // target of the first turn; for some events, the configuration sets it
  int Most = 0;             // largest target, also for a mission that already runs; 0: no limit
  int Reward = 0;           // coins, before the limits of RewardAmount
  static const base::Record& Fields();

  // Prefixes of stored keys, before the event.
  static constexpr const char* MissionProgressPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_PROGRESS_PREFIX;
  static constexpr const char* MissionCurrentCountPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_COUNT_PREFIX;
  static constexpr const char* MissionTargetCountPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_TARGET_PREFIX;

  void Initialize(int reward);                     // starts the mission, with the target of this turn
  int GetTargetCont(int minimum) const;            // target of this turn
  int GetOverrideMinimumFromRemoteConfig() const;  // the configured `Minimum`; 0 if there is none
  int Progress() const;                            // number of completed turns
  void SetProgress(int turns);
  int CurrentCount() const;
  void SetCurrentCount(int count) { runtimeCurrentCount_ = count; }  // kept in memory until CommitProgress
  int TargetCount() const;
  void SetTargetCount(int count);
  int RewardAmount() const;  // `Reward`, but at least 75 coins and at most SingularMissionsConfig::MaxReward
  bool IsComplete() const { return CurrentCount() >= TargetCount(); }
  void Complete() { SetCurrentCount(TargetCount()); }
  void CommitProgress();  // call after a won level
  void IncrementProgress();
  void DiscardProgress();  // drops the progress of this level
  void Reset();
  std::string FormattedDescription() const;
  std::string Objective() const;  // the description in capitals

 private:
  std::string KeyOf(const char* value) const;
  int Limit(int target) const { return Most > 0 ? std::min(target, Most) : target; }

  std::optional<int> runtimeCurrentCount_;
  mutable std::optional<int> knownTarget_;  // cached, since every ring of a run reads it
};

}  // namespace game
