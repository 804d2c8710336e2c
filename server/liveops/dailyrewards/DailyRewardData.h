#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "server/core/clients/TimingData.h"
#include "server/storage/StorageObject.h"

// The rewards for coming back day after day, as the server sends them. The field names are part of the files on the
// device.
namespace server {

enum class DailyRewardStreakStatus { NotStarted = 0, Running = 1, Stopped = 2 };
const base::EnumNames& NamesOf(DailyRewardStreakStatus);
// Values as the server sends them.
enum class DailyRewardTrackGoalStatus { NotReached = 0, Unclaimed = 1, Claimed = 2 };
const base::EnumNames& NamesOf(DailyRewardTrackGoalStatus);

struct DailyRewardStreakData {
  DailyRewardStreakStatus Status = DailyRewardStreakStatus::NotStarted;
  int StreakLength = 0;
  std::optional<CycleTiming> CurrentCycleTiming;
  bool operator==(const DailyRewardStreakData&) const = default;
  static const base::Record& Fields();
};

struct DailyRewardTrackGoal {
  DailyRewardTrackGoalStatus Status = DailyRewardTrackGoalStatus::NotReached;
  int StepNum = 0;
  std::map<std::string, int> Rewards;  // amounts
  bool operator==(const DailyRewardTrackGoal&) const = default;
  static const base::Record& Fields();
};

struct DailyRewardTrack {
  std::string TrackId;
  int CurrentStep = 0;
  std::vector<DailyRewardTrackGoal> Steps;
  int ParticipationCount = 0;
  bool operator==(const DailyRewardTrack&) const = default;
  static const base::Record& Fields();
};

struct DailyRewardData {  // the state of one container
  std::optional<DailyRewardStreakData> Streak;
  std::vector<DailyRewardTrack> Tracks;
  bool operator==(const DailyRewardData&) const = default;
  static const base::Record& Fields();
};

class DailyRewardDataCache : public StorageObject<DailyRewardDataCache> {
 public:
  std::map<std::string, DailyRewardData> DataByContainerId;
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const { return DataByContainerId.empty(); }
  static const base::Record& Fields();
};

struct PendingClaim {
  std::string ContainerId, TrackId;
  int StepNum = 0;
  bool operator==(const PendingClaim&) const = default;
  static const base::Record& Fields();
};

// Claims that the server has not confirmed yet. The handler of the container raises OnGoalClaimed when the server has
// confirmed a claim. Nothing in this program adds claims.
class PendingDailyRewardClaimsCache : public StorageObject<PendingDailyRewardClaimsCache> {
 public:
  std::vector<PendingClaim> Claims;
  static const base::Record& Fields();
};

}  // namespace server
