#pragma once
#include <optional>
#include <string>

#include "game/kits/PlayerPrefsKeys.h"

namespace game {

// One kind of small mission: "Break 25 platforms". What was done for it is stored below its event. What happens in a
// level waits until the level is won.
class SingularMissionConfig {
 public:
  SingularMissionConfig(std::string event, std::string description, int minimum = 0)
      : Event(std::move(event)), Description(std::move(description)), Minimum(minimum) {}

  std::string Event;        // of the run, that it counts
  std::string Description;  // with {0} for the target; the texts may have "MISSION_" and the event
  int Minimum;              // the target of its first turn; some events have a fixed one
  int Reward = 0;           // coins, before the limits

  // Before the event, they name what is stored.
  static constexpr const char* MissionProgressPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_PROGRESS_PREFIX;
  static constexpr const char* MissionCurrentCountPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_COUNT_PREFIX;
  static constexpr const char* MissionTargetCountPrefKey = PlayerPrefsKeys::SINGULAR_MISSION_TARGET_PREFIX;

  void Initialize(int reward);                     // a new turn: the target doubles with each completed one
  int GetTargetCont(int minimum) const;            // of this turn
  int GetOverrideMinimumFromRemoteConfig() const;  // 0: the event has no fixed one
  int Progress() const;                            // completed turns
  void SetProgress(int turns);
  int CurrentCount() const;
  void SetCurrentCount(int count) { runtimeCurrentCount_ = count; }  // in this level
  int TargetCount() const;
  void SetTargetCount(int count);
  int RewardAmount() const;
  bool IsComplete() const { return CurrentCount() >= TargetCount(); }
  void Complete() { SetCurrentCount(TargetCount()); }
  void CommitProgress();  // the level was won
  void IncrementProgress();
  void DiscardProgress();  // of this level
  void Reset();
  std::string FormattedDescription() const;
  std::string Objective() const;  // the same in capitals

 private:
  std::string KeyOf(const char* value) const;

  std::optional<int> runtimeCurrentCount_;
  mutable std::optional<int> knownTarget_;  // runs ask for it at every ring
};

}  // namespace game
