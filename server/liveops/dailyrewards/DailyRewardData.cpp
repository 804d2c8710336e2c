#include "server/liveops/dailyrewards/DailyRewardData.h"

#include "server/liveops/LiveOpsCaches.h"

namespace server {
ENUM_NAMES(DailyRewardStreakStatus, NotStarted, Running, Stopped)
ENUM_NAMES(DailyRewardTrackGoalStatus, NotReached, Unclaimed, Claimed)
RECORD_FIELDS(DailyRewardStreakData, Status, StreakLength, CurrentCycleTiming)
RECORD_FIELDS(DailyRewardTrackGoal, Status, StepNum, Rewards)
RECORD_FIELDS(DailyRewardTrack, TrackId, CurrentStep, Steps, ParticipationCount)
RECORD_FIELDS(DailyRewardData, Streak, Tracks)
RECORD_FIELDS(DailyRewardDataCache, DataByContainerId)
RECORD_FIELDS(PendingClaim, ContainerId, TrackId, StepNum)
RECORD_FIELDS(PendingDailyRewardClaimsCache, Claims)

std::size_t DailyRewardDataCache::KeepOnly(const std::vector<std::string>& containerIds) {
  return PruneSidecar(DataByContainerId, containerIds);
}

}  // namespace server
