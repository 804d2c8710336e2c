#pragma once
#include <map>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "server/storage/StorageObject.h"

// What the server tells about a season, and what the device keeps of it. The names of the fields are in files.
namespace server {

struct BattlePassMilestoneData {
  int Num = 0;  // the server's number; the place in the track is the step
  bool IsClaimed = false;
  std::map<std::string, std::string> Tags;
  std::map<std::string, int> Requirements, Rewards;  // amounts
  bool operator==(const BattlePassMilestoneData&) const = default;
  static const base::Record& Fields();
};

struct BattlePassTrackData {
  bool Locked = false;
  std::vector<BattlePassMilestoneData> Milestones;  // by their numbers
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
  BattlePassInfiniteRewardConfig InfiniteReward;
  bool operator==(const BattlePassData&) const = default;
  static const base::Record& Fields();

  // The highest step whose requirement the balance meets; -1 for none.
  int HighestSatisfiedStep(const std::string& trackId) const;
};

struct BattlePassClaimedMilestoneRef {
  std::string TrackId;
  int MilestoneNum = 0;
};

// ---- on the device ----

struct BattlePassContainerRecord {
  std::string InstanceId;  // of the season that this is about
  bool HasSyncedOnce = false;
  BattlePassData Data;                          // as it was last
  base::Date LastSyncTrustedAtUtc;              // by the trusted clock
  std::map<std::string, int> LastStepReported;  // by track, to the analytics
  static const base::Record& Fields();
};

class BattlePassDataCache : public StorageObject<BattlePassDataCache> {
 public:
  std::map<std::string, BattlePassContainerRecord> Containers;
  // What is known of the others is forgotten, but not which season they had last: a later list may leave that out.
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  static const base::Record& Fields();
};

// A track that the player has unlocked, and that the server has not confirmed yet.
struct PendingTrackUnlock {
  std::string ContainerId, TrackId;
  std::string InstanceId;  // the season in which it was unlocked
  bool operator==(const PendingTrackUnlock&) const = default;
  static const base::Record& Fields();
};

class BattlePassPendingUnlockCache : public StorageObject<BattlePassPendingUnlockCache> {
 public:
  std::vector<PendingTrackUnlock> Unlocks;
  std::vector<PendingTrackUnlock>
      Discarded;  // their season is over: never sent any more, kept for the player's support
  static const base::Record& Fields();
};

}  // namespace server
