#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

// What the server tells about a season. The names of the fields are in files of the device.
namespace server {

enum class BattlePassMilestoneStatus { Unclaimed = 0, Claimed = 1 };
const base::EnumNames& NamesOf(BattlePassMilestoneStatus);

struct BattlePassMilestoneData {
  BattlePassMilestoneStatus Status = BattlePassMilestoneStatus::Unclaimed;
  bool IsClaimed() const { return Status == BattlePassMilestoneStatus::Claimed; }
  std::map<std::string, std::string> Tags;
  std::map<std::string, int> Requirements, Rewards;  // amounts
  bool operator==(const BattlePassMilestoneData&) const = default;
  static const base::Record& Fields();
};

struct BattlePassTrackData {
  bool Locked = false;
  std::map<int, BattlePassMilestoneData> Milestones;  // by the server's numbers; the place among them is the step
  bool operator==(const BattlePassTrackData&) const = default;
  static const base::Record& Fields();
};

struct BattlePassInfiniteRewardConfig {  // claimed over and over, up to a limit
  bool Enabled = false;
  std::map<std::string, int> Requirements, Rewards;
  int MaxClaims = 0;
  bool operator==(const BattlePassInfiniteRewardConfig&) const = default;
  static const base::Record& Fields();
};

struct BattlePassData {
  std::map<std::string, int> Balance;
  std::map<std::string, BattlePassTrackData> Tracks;
  int InfiniteClaimCount = 0;
  std::map<std::string, std::string> Tags;
  std::optional<BattlePassInfiniteRewardConfig> InfiniteReward;  // none when the server has sent none
  bool operator==(const BattlePassData&) const = default;
  static const base::Record& Fields();

  // The highest step whose requirement the balance meets; -1 for none.
  int HighestSatisfiedStep(const std::string& trackId) const;
};

struct BattlePassClaimedMilestoneRef {
  std::string TrackId;
  int MilestoneNum = 0;
};

}  // namespace server
