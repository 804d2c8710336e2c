#include "server/liveops/streaktournament/GrpcStreakTournamentClient.h"

#include "base/Letters.h"
#include "server/liveops/LiveOpsWire.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"
#include "server/profiles/PlayerDataMapper.h"
#include "server/wire/streak_tournament.pb.h"

namespace server {
ENUM_NAMES(StreakTournamentSyncStatus, Ok, StaleCycle, BlockedUnclaimed, OnlineRequired)
namespace api = nakama::api;

static constexpr Method<api::StreakTournamentSyncReq, api::StreakTournamentSyncResp> sync{"nakama.api.StreakTournament",
                                                                                          "StreakTournamentSync"};

static StreakTournamentSyncStatus MapSyncStatus(api::StreakTournamentSyncStatus status) {
  if (api::StreakTournamentSyncStatus_IsValid(status)) return static_cast<StreakTournamentSyncStatus>(status);
  StreakTournamentLog().Warn("Unknown proto sync status: {}, defaulting to {}", static_cast<int>(status), "StaleCycle");
  return StreakTournamentSyncStatus::StaleCycle;
}
static StreakTournamentRaceStatus MapRaceStatus(api::StreakTournamentRaceStatus status) {
  if (api::StreakTournamentRaceStatus_IsValid(status)) return static_cast<StreakTournamentRaceStatus>(status);
  StreakTournamentLog().Warn("Unknown proto race status: {}, defaulting to {}", static_cast<int>(status), "Running");
  return StreakTournamentRaceStatus::Running;
}

static void RequireContainerId(const std::string& containerId, const char* paramName) {
  if (base::IsBlank(containerId)) {
    throw base::ArgumentError("Container id must be non-null and non-empty.", paramName);
  }
}

static StreakTournamentInfo MapInfo(const api::StreakTournamentInfo& wire) {
  StreakTournamentInfo info{.CycleId = wire.cycle_id(), .Tags = CopyMap(wire.tags())};
  if (wire.has_timing()) info.Timing = MapTiming(wire.timing());
  return info;
}

static StreakTournamentRaceData MapRace(const api::StreakTournamentRaceData& wire) {
  StreakTournamentRaceData race{
      .CycleId = wire.cycle_id(),
      .Progress = wire.progress(),
      .CurrentMultiplierStep = wire.current_multiplier_step(),
      .LastClaimedMilestoneNum = wire.last_claimed_milestone_num(),
      .StreakMultipliers = {wire.streak_multipliers().begin(), wire.streak_multipliers().end()}};
  for (const auto& one : wire.milestones()) {
    race.Milestones.push_back(
        {one.milestone_num(), one.required_progress(), CopyMap(one.rewards()), CopyMap(one.tags())});
  }
  for (const auto& player : wire.leaderboard()) {
    race.Leaderboard.push_back(MapPlayerData(player, StreakTournamentLog()));
  }
  for (const auto& [id, item] : wire.progress_items()) race.ProgressItems[id] = {item.item_id(), item.earned_score()};
  for (const auto& one : wire.leaderboard_rewards()) {
    race.LeaderboardRewards.push_back({one.rank(), CopyMap(one.rewards())});
  }
  return race;
}

base::FreeTask<StreakTournamentClientSyncResult> GrpcStreakTournamentClient::SyncAsync(StreakTournamentSyncInput input,
                                                                                       base::CancellationToken token) {
  RequireContainerId(input.ContainerId, "ContainerId");
  api::StreakTournamentSyncReq request;
  request.set_container_id(input.ContainerId);
  request.set_cycle_id(input.CycleId);
  request.set_progress(input.Progress);
  request.set_current_multiplier_step(input.CurrentMultiplierStep);
  request.set_last_claimed_milestone_num(input.LastClaimedMilestoneNum);
  const auto answer = co_await CallAsync(sync, request, GetUserMetadata(), token);
  if (answer.epic_failure()) {
    throw base::InvalidOperation("Server returned an epic failure for Streak Tournament SyncAsync. containerId=" +
                                 input.ContainerId);
  }
  StreakTournamentClientSyncResult result{MapSyncStatus(answer.status()), {}};
  if (!answer.has_data()) co_return result;
  const api::StreakTournamentData& wire = answer.data();
  StreakTournamentData& data = result.Data.emplace();
  if (wire.has_current_cycle_info()) data.CurrentCycleInfo = MapInfo(wire.current_cycle_info());
  data.Status = MapRaceStatus(wire.status());
  if (wire.has_race()) data.Race = MapRace(wire.race());
  data.CycleParticipationCount = wire.cycle_participation_count();
  co_return result;
}

}  // namespace server
