/*
 * Syncs one Lava Quest container: sends the local run, if there is one, and converts the server's
 * answer into the game's types. SyncAsync drives this, with ToProtoRunState for the way out and
 * MapData with its helpers for the way back. Enum values are cast by number in both directions, so
 * the game's enums and the protobuf enums must keep the same numbers. A number unknown to protobuf
 * throws InvalidOperation and ends the sync, instead of being replaced by a default.
 */
#include "server/liveops/lavaquest/GrpcLavaQuestClient.h"

#include "server/liveops/LiveOpsWire.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"
#include "server/wire/lava_quest.pb.h"

namespace server {
ENUM_NAMES(LavaQuestSyncStatus, Ok, StaleCycle, StaleRunId)
namespace api = nakama::api;

static constexpr Method<api::LavaQuestSyncReq, api::LavaQuestSyncResp> sync{"nakama.api.LavaQuest", "LavaQuestSync"};

static LavaQuestRunState MapRunState(api::LavaQuestRunStatus state) {
  if (api::LavaQuestRunStatus_IsValid(state)) return static_cast<LavaQuestRunState>(state);
  throw base::InvalidOperation(base::Format("Unknown {} value: {}.", "LavaQuestRunStatus", static_cast<int>(state)));
}
static api::LavaQuestRunStatus ToProtoRunState(LavaQuestRunState state) {
  // The check runs on the plain number, before it becomes a protobuf value, so a local state that
  // protobuf lacks is not sent.
  const int number = static_cast<int>(state);
  if (api::LavaQuestRunStatus_IsValid(number)) return static_cast<api::LavaQuestRunStatus>(number);
  throw base::InvalidOperation(base::Format("Unknown {} value: {}.", "LavaQuestRunState", number));
}
static LavaQuestSyncStatus MapSyncStatus(api::LavaQuestSyncStatus status) {
  if (api::LavaQuestSyncStatus_IsValid(status)) return static_cast<LavaQuestSyncStatus>(status);
  throw base::InvalidOperation(base::Format("Unknown {} value: {}.", "LavaQuestSyncStatus", static_cast<int>(status)));
}

// The state is passed in because the answer holds it beside the run, not inside it.
static LavaQuestRun MapRun(const api::LavaQuestRun& wire, LavaQuestRunState state) {
  LavaQuestRun run{.RunId = wire.run_id(),
                   .CurrentStep = wire.current_step(),
                   .State = state,
                   .Claimed = state == LavaQuestRunState::Claimed,
                   .Prize = {wire.prize().begin(), wire.prize().end()},
                   .SurvivorsPerStep = {wire.survivors_per_step().begin(), wire.survivors_per_step().end()},
                   .ResurrectCount = wire.resurrect_count()};
  // The step is used as an index, so it must lie within the list. With survivors {100, 60, 30},
  // step 1 gives 60, while step 3 or -1 leaves CurrentSurvivors at its default.
  const bool isOnCurve = run.CurrentStep >= 0 && run.CurrentStep < wire.survivors_per_step_size();
  if (isOnCurve) run.CurrentSurvivors = wire.survivors_per_step(run.CurrentStep);
  // Prize is what the run can bring, and EarnedReward is filled only once the run is won or
  // claimed. In other states it stays at its default.
  if (state == LavaQuestRunState::Won || run.Claimed) run.EarnedReward = run.Prize;
  return run;
}

static LavaQuestInfo MapInfo(const api::LavaQuestInfo& wire) {
  LavaQuestInfo info{.TotalLevels = wire.total_levels(),
                     .TotalParticipants = wire.total_participants(),
                     .Prize = {wire.prize().begin(), wire.prize().end()},
                     .Tags = {wire.tags().begin(), wire.tags().end()}};
  // Each optional part is copied only if the server sent it; otherwise the field keeps its
  // default.
  if (wire.has_current_cycle_timing()) info.CurrentCycleTiming = MapTiming(wire.current_cycle_timing());
  if (wire.has_resurrect_settings()) info.ResurrectSettings = {wire.resurrect_settings().max_resurrect()};
  if (wire.has_failure_config()) {
    info.FailureConfig = {wire.failure_config().max_failures(), wire.failure_config().failure_cooldown_seconds()};
  }
  return info;
}

static LavaQuestData MapData(const api::LavaQuestData& wire) {
  LavaQuestData data;
  // The state is converted only together with a run. Without a run, even an unknown state number
  // does not fail the sync.
  if (wire.has_run()) data.Run = MapRun(wire.run(), MapRunState(wire.state()));
  if (wire.has_cooldown()) data.Cooldown = MapTiming(wire.cooldown());
  data.StartedCount = wire.started_count();
  if (wire.has_info()) data.Info = MapInfo(wire.info());
  return data;
}

void GrpcLavaQuestClient::Initialize(const std::shared_ptr<INakamaServer>& server) {
  GrpcNakamaClientBase::Initialize(server);
  LavaQuestLog().Info("GrpcLavaQuestClient initialized");
}

base::FreeTask<LavaQuestClientSyncResult> GrpcLavaQuestClient::SyncAsync(std::string containerId,
                                                                         std::optional<LavaQuestLocalRunSnapshot> run,
                                                                         base::CancellationToken token) {
  api::LavaQuestSyncReq request;
  request.set_container_id(containerId);
  if (run) {
    // Calling mutable_state() already adds the state to the request, so it must stay inside this
    // condition. Without a local run, the request carries only the container id.
    api::LavaQuestRunState& state = *request.mutable_state();
    state.set_run_id(run->RunId);
    state.set_current_step(run->CurrentStep);
    state.set_resurrect_count(run->ResurrectCount);
    state.set_updated_at_unix(run->UpdatedAtUnix);
    state.set_run_status(ToProtoRunState(run->RunStatus));
  }
  const auto answer = co_await CallAsync(sync, request, GetUserMetadata(), token);
  // Comes before the status and data are read, so an answer that reports an error yields no
  // result.
  if (answer.epic_failure()) {
    throw base::InvalidOperation("Server returned an epic failure for the Lava Quest request.");
  }
  // The status is returned even if the answer has no data; Data then keeps its default.
  LavaQuestClientSyncResult result{MapSyncStatus(answer.status()), {}};
  if (answer.has_data()) result.Data = MapData(answer.data());
  co_return result;
}

}  // namespace server
