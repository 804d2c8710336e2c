/*
 * Asks the server for the daily rewards of one container and turns the protobuf answer into the
 * game's own types. SyncAsync sends the request, and MapData and the smaller functions below it
 * convert the answer from the outside in. Unknown enum numbers are logged and replaced by a
 * default, so that one new value does not fail the whole sync.
 */
#include "server/liveops/dailyrewards/GrpcDailyRewardsClient.h"

#include "server/liveops/LiveOpsWire.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"
#include "server/wire/daily_reward.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::DailyRewardSyncReq, api::DailyRewardSyncResp> sync{"nakama.api.DailyReward",
                                                                                "DailyRewardSync"};

// Compares by name, so the numbers of the two enums need not match. Whatever is neither running
// nor stopped becomes NotStarted.
static DailyRewardStreakStatus MapStreakStatus(api::DailyRewardStreakStatus status) {
  if (status == api::STREAK_RUNNING) return DailyRewardStreakStatus::Running;
  if (status == api::STREAK_STOPPED) return DailyRewardStreakStatus::Stopped;
  DailyRewardsLog().Warn("Unknown proto streak status: {}, defaulting to NotStarted", static_cast<int>(status));
  return DailyRewardStreakStatus::NotStarted;
}

static DailyRewardTrackGoal MapGoal(const api::DailyRewardTrackGoal& wire) {
  DailyRewardTrackGoal goal{
      DailyRewardTrackGoalStatus::NotReached, wire.step_num(), {wire.rewards().begin(), wire.rewards().end()}};
  // The cast keeps the number, so both enums must use the same numbers. The check comes first
  // because the server may send a number that this enum lacks; the goal then stays NotReached.
  if (api::DailyRewardTrackGoal::DailyRewardTrackGoalStatus_IsValid(wire.status())) {
    goal.Status = static_cast<DailyRewardTrackGoalStatus>(wire.status());
  } else {
    DailyRewardsLog().Warn("Unknown proto goal status: {}, defaulting to NotReached", static_cast<int>(wire.status()));
  }
  return goal;
}

static DailyRewardTrack MapTrack(const api::DailyRewardTrack& wire) {
  DailyRewardTrack track{wire.track_id(), wire.current_step(), {}, wire.participation_count()};
  for (const api::DailyRewardTrackGoal& goal : wire.steps()) track.Steps.push_back(MapGoal(goal));
  return track;
}

static DailyRewardData MapData(const api::DailyRewardData& wire) {
  DailyRewardData data;
  // Without a streak in the answer, Streak stays empty, which differs from a streak of length 0.
  if (wire.has_streak()) {
    const api::DailyRewardStreakData& streak = wire.streak();
    data.Streak = DailyRewardStreakData{MapStreakStatus(streak.status()), streak.streak_length(), {}};
    if (streak.has_current_cycle_timing()) data.Streak->CurrentCycleTiming = MapTiming(streak.current_cycle_timing());
  }
  for (const api::DailyRewardTrack& track : wire.tracks()) data.Tracks.push_back(MapTrack(track));
  return data;
}

base::FreeTask<std::optional<DailyRewardData>> GrpcDailyRewardsClient::SyncAsync(std::string containerId,
                                                                                 base::CancellationToken token) {
  api::DailyRewardSyncReq request;
  request.set_container_id(containerId);
  const auto answer = co_await CallAsync(sync, request, GetUserMetadata(), token);
  // Checked before the data is read, so that a reported error is not taken for a container without
  // data.
  if (answer.epic_failure()) {
    throw base::InvalidOperation("Server returned an epic failure for the Daily Rewards request.");
  }
  // Data without tracks still gives an object with an empty track list; only missing data gives an
  // empty optional.
  co_return answer.has_data() ? std::optional(MapData(answer.data())) : std::nullopt;
}

}  // namespace server
