#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "server/core/clients/TimingData.h"
#include "server/profiles/PlayerData.h"
#include "server/storage/StorageObject.h"

// The data of a streak tournament as the server sends it, and what the device stores of it. Each cycle of the
// tournament is a race for points, in which consecutive wins count more. The field names are part of the files on the
// device.
namespace server {

enum class StreakTournamentRaceStatus { Running = 0, Finished = 1 };  // values as the server sends them
const base::EnumNames& NamesOf(StreakTournamentRaceStatus);

struct StreakTournamentInfo {  // the current cycle
  std::optional<CycleTiming> Timing = {};
  int CycleId = 0;
  std::map<std::string, std::string> Tags = {};
  static const base::Record& Fields();
};

struct StreakTournamentMilestone {
  int MilestoneNum = 0, RequiredProgress = 0;
  std::map<std::string, int> Rewards;  // amounts
  std::map<std::string, std::string> Tags;
  static const base::Record& Fields();
};

struct StreakTournamentProgressItem {
  std::string ItemId;
  int EarnedScore = 0;
  static const base::Record& Fields();
};

struct StreakTournamentLeaderboardRankReward {
  int Rank = 0;
  std::map<std::string, int> Rewards;
  static const base::Record& Fields();
};

struct StreakTournamentRaceData {  // the player's race, possibly of an earlier cycle
  int CycleId = 0, Progress = 0, CurrentMultiplierStep = 0;
  std::vector<StreakTournamentMilestone> Milestones = {};
  int LastClaimedMilestoneNum = 0;
  std::vector<PlayerData> Leaderboard = {};
  std::map<std::string, StreakTournamentProgressItem> ProgressItems = {};
  std::vector<int> StreakMultipliers = {};  // by multiplier step; the last one also counts for higher steps
  std::vector<StreakTournamentLeaderboardRankReward> LeaderboardRewards = {};
  static const base::Record& Fields();
};

struct StreakTournamentData {  // the state of one container
  std::optional<StreakTournamentInfo> CurrentCycleInfo;
  StreakTournamentRaceStatus Status = StreakTournamentRaceStatus::Running;
  std::optional<StreakTournamentRaceData> Race;
  int CycleParticipationCount = 0;
  static const base::Record& Fields();
};

class StreakTournamentDataCache : public StorageObject<StreakTournamentDataCache> {
 public:
  int SchemaVersion = 1;
  std::map<std::string, StreakTournamentData> DataByContainerId;
  // When the data came from the server, by the trusted clock. StreakTournamentInfo::Timing is relative to this moment.
  std::map<std::string, base::Date> LastSyncTrustedAtUtcByContainerId;
  std::map<std::string, int> EndedCycleIdByContainerId;  // the last cycle whose end was reported to analytics
  // Milestones that are still to be reported to analytics.
  std::map<std::string, std::vector<int>> UntoldMilestonesByContainerId;
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const;
  static const base::Record& Fields();
};

}  // namespace server
