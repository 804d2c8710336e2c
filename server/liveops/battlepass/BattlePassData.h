#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

// A season's data as the server sends it. The field names are part of the files on the device.
namespace server {

enum class BattlePassMilestoneStatus { Unclaimed = 0, Claimed = 1 };
const base::EnumNames& NamesOf(BattlePassMilestoneStatus);

struct BattlePassMilestoneData {
  BattlePassMilestoneStatus Status = BattlePassMilestoneStatus::Unclaimed;
  bool IsClaimed() const { return Status == BattlePassMilestoneStatus::Claimed; }
  std::map<std::string, std::string> Tags;
  std::map<std::string, int> Requirements, Rewards;  // amounts by item
  bool operator==(const BattlePassMilestoneData&) const = default;
  static const base::Record& Fields();
};

struct BattlePassTrackData {
  bool Locked = false;
  // By milestone number; a milestone's position in the map is its step, from 0.
  std::map<int, BattlePassMilestoneData> Milestones;
  bool operator==(const BattlePassTrackData&) const = default;
  static const base::Record& Fields();
};

struct BattlePassInfiniteRewardConfig {  // a reward that can be claimed repeatedly, up to a limit
  bool Enabled = false;
  std::map<std::string, int> Requirements, Rewards;
  int MaxClaims = 0;
  bool operator==(const BattlePassInfiniteRewardConfig&) const = default;
  static const base::Record& Fields();
};

struct BattlePassData {
  std::map<std::string, int> Balance;  // the player's amounts of the items that milestones require
  std::map<std::string, BattlePassTrackData> Tracks;
  int InfiniteClaimCount = 0;
  std::map<std::string, std::string> Tags;
  std::optional<BattlePassInfiniteRewardConfig> InfiniteReward;  // empty if the server has sent none
  bool operator==(const BattlePassData&) const = default;
  static const base::Record& Fields();

  // The highest step whose requirement the balance meets, or -1. Lower steps may require more than the balance.
  int HighestSatisfiedStep(const std::string& trackId) const;
};

struct BattlePassClaimedMilestoneRef {
  std::string TrackId;
  int MilestoneNum = 0;
};

}  // namespace server
