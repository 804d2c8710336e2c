#include "server/liveops/dailyrewards/DailyRewardData.h"

namespace server {
ENUM_NAMES(DailyRewardStreakStatus, NotStarted, Running, Stopped)
ENUM_NAMES(DailyRewardTrackGoalStatus, NotReached, Unclaimed, Claimed)
RECORD_FIELDS(CycleTiming, StartDeltaSeconds, EndDeltaSeconds)
RECORD_FIELDS(DailyRewardStreakData, Status, StreakLength, CurrentCycleTiming)
RECORD_FIELDS(DailyRewardTrackGoal, Status, StepNum, Rewards)
RECORD_FIELDS(DailyRewardTrack, TrackId, CurrentStep, Steps, ParticipationCount)
RECORD_FIELDS(DailyRewardData, HasStreak, Streak, Tracks)
RECORD_FIELDS(DailyRewardDataCache, DataByContainerId)
RECORD_FIELDS(PendingClaim, ContainerId, TrackId, StepNum)
RECORD_FIELDS(PendingDailyRewardClaimsCache, Claims)
}  // namespace server
