#pragma once
#include <optional>
#include <string>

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

  void Initialize(int reward);  // a new turn: the target doubles with each completed one
  int Progress() const;         // completed turns
  int CurrentCount() const;
  void SetCurrentCount(int count) { runtimeCurrentCount_ = count; }  // in this level
  int TargetCount() const;
  int RewardAmount() const;
  bool IsComplete() const { return CurrentCount() >= TargetCount(); }
  void CommitProgress();
  void DiscardProgress();  // of this level
  void Reset();
  std::string FormattedDescription() const;
  std::string Objective() const;  // the same in capitals

 private:
  int GetOverrideMinimumFromRemoteConfig() const;
  std::string KeyOf(const char* value) const;

  std::optional<int> runtimeCurrentCount_;
  mutable std::optional<int> knownTarget_;  // runs ask for it at every ring
};

}  // namespace game
