#include "server/liveops/battlepass/GrpcBattlePassClient.h"

#include "server/liveops/LiveOpsWire.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/wire/battle_pass.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::BattlePassSyncReq, api::BattlePassSyncResp> sync{"nakama.api.BattlePass",
                                                                              "BattlePassSync"};
static constexpr Method<api::BattlePassUnlockTrackReq, api::BattlePassUnlockTrackResp> unlockTrack{
    "nakama.api.BattlePass", "BattlePassUnlockTrack"};

static BattlePassTrackData MapTrack(const api::BattlePassTrackData& wire) {
  BattlePassTrackData track{wire.locked(), {}};
  for (const auto& [num, milestone] : wire.milestones()) {
    track.Milestones[num] = {static_cast<BattlePassMilestoneStatus>(milestone.claimed()), CopyMap(milestone.tags()),
                             CopyMap(milestone.requirements()), CopyMap(milestone.rewards())};
  }
  return track;
}

template <class Response>
static std::optional<BattlePassData> MapData(const Response& answer) {
  if (answer.epic_failure()) {
    throw base::InvalidOperation("Server returned an epic failure for the Battle Pass request.");
  }
  if (!answer.has_data()) return {};
  const api::BattlePassData& wire = answer.data();
  BattlePassData data{.Balance = CopyMap(wire.balance()),
                      .Tracks = {},
                      .InfiniteClaimCount = wire.infinite_claim_count(),
                      .Tags = CopyMap(wire.tags()),
                      .InfiniteReward = {}};
  if (wire.has_infinite_reward()) {
    const api::BattlePassInfiniteRewardConfig& infinite = wire.infinite_reward();
    data.InfiniteReward = {infinite.enabled(), CopyMap(infinite.requirements()), CopyMap(infinite.rewards()),
                           infinite.max_claims()};
  }
  for (const auto& [id, track] : wire.tracks()) data.Tracks[id] = MapTrack(track);
  return data;
}

void GrpcBattlePassClient::Initialize(const std::shared_ptr<INakamaServer>& server) {
  GrpcNakamaClientBase::Initialize(server);
  BattlePassLog().Info("GrpcBattlePassClient initialized");
}

base::FreeTask<std::optional<BattlePassData>> GrpcBattlePassClient::SyncAsync(
    std::string instanceId, std::map<std::string, int> balance, std::vector<BattlePassClaimedMilestoneRef> claimed,
    int infiniteClaimCount, base::CancellationToken token) {
  api::BattlePassSyncReq request;
  request.set_instance_id(instanceId);
  request.mutable_balance()->insert(balance.begin(), balance.end());
  request.set_infinite_claim_count(infiniteClaimCount);
  for (const BattlePassClaimedMilestoneRef& milestone : claimed) {
    api::BattlePassClaimedMilestone& wire = *request.add_claimed_milestones();
    wire.set_track_id(milestone.TrackId);
    wire.set_milestone_num(milestone.MilestoneNum);
  }
  co_return MapData(co_await CallAsync(sync, request, GetUserMetadata(), token));
}

base::FreeTask<std::optional<BattlePassData>> GrpcBattlePassClient::UnlockTrackAsync(std::string instanceId,
                                                                                     std::string trackId,
                                                                                     base::CancellationToken token) {
  api::BattlePassUnlockTrackReq request;
  request.set_instance_id(instanceId);
  request.set_track_id(trackId);
  co_return MapData(co_await CallAsync(unlockTrack, request, GetUserMetadata(), token));
}

}  // namespace server
