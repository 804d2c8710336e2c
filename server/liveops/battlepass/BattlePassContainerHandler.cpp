#include "server/liveops/battlepass/BattlePassContainerHandler.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "server/core/NakamaAnalyticsTracker.h"
#include "server/liveops/LiveOpsEvents.h"
#include "server/liveops/LiveOpsRetry.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/liveops/battlepass/BattlePassStepReached.h"

namespace server {

static constexpr double recoverMaxElapsed = 30;  // seconds of waiting to send unlocks, in each sync

BattlePassContainerHandler::BattlePassContainerHandler(IBattlePassService::Mapping mapping,
                                                       std::shared_ptr<const BattlePassNeeds> needs,
                                                       std::shared_ptr<LiveOpsCaches> caches,
                                                       std::function<void(const PendingTrackUnlock&)> reportDiscarded)
    : mapping_(std::move(mapping)),
      needs_(std::move(needs)),
      caches_(std::move(caches)),
      cache_(caches_->Get<BattlePassDataCache>()),
      unlocks_(caches_->Get<BattlePassPendingUnlockCache>()),
      reportDiscarded_(std::move(reportDiscarded)) {
  const std::lock_guard lock(cache_->Content());
  const auto found = cache_->Containers.find(ContainerId());
  if (found == cache_->Containers.end() || !found->second.HasSyncedOnce) return;
  current_ = std::make_shared<const BattlePassData>(found->second.Data);
}

// ---- syncing ----

base::SharedTask<BattlePassData> BattlePassContainerHandler::AskServerAsync(std::map<std::string, int> balance,
                                                                            base::CancellationToken token) {
  const Data data = CurrentData();
  std::vector<BattlePassClaimedMilestoneRef> claimed;
  if (data) {
    for (const auto& [id, track] : data->Tracks) {
      for (const BattlePassMilestoneData& milestone : track.Milestones) {
        if (milestone.IsClaimed) claimed.push_back({id, milestone.Num});
      }
    }
  }
  return needs_->client->SyncAsync(BackendInstanceId(), balance, claimed, data ? data->InfiniteClaimCount : 0, token);
}

base::SharedTask<BattlePassContainerHandler::Result> BattlePassContainerHandler::SyncAsync(
    std::map<std::string, int> balance, base::CancellationToken token) {
  using enum BattlePassError;
  const base::SharedTask<> recovering = RecoverPendingUnlocksAsync(token);
  co_await base::Settled(recovering).Anywhere();
  if (recovering.Failure()) {
    if (LiveOpsCallerCancellation::IsCallerCancellation(recovering.Failure(), token)) {
      co_return sdk::Error(Cancelled, recovering.Failure());
    }
    std::rethrow_exception(recovering.Failure());
  }
  const Data known = CurrentData();
  if (!needs_->isOnlineReady()) {
    if (known) co_return UseCache(known, "not ready");
    co_return sdk::Error(
        NotReady, std::string("Battle Pass is not ready. Initialize the module and authenticate before syncing."));
  }
  const auto policy = LiveOpsRetryPolicy::ForSync("Battle Pass", BattlePassLog(), ContainerId(), known != nullptr);
  const auto ask = [this, balance](base::CancellationToken stop) { return AskServerAsync(balance, stop); };
  const auto answer =
      co_await LiveOpsRetry::ExecuteAsync<BattlePassData, BattlePassError>(ask, policy, token).Anywhere();
  if (answer.IsSuccess()) co_return BattlePassSyncResult{Apply(answer.Value(), true)};
  const auto& error = answer.GetError();
  const Data latest = CurrentData();  // another sync may have ended meanwhile
  if (latest && error.GetCode() != Cancelled) co_return UseCache(latest, error.Message());
  co_return error;
}

BattlePassContainerHandler::Result BattlePassContainerHandler::UseCache(Data cached, const std::string& why) {
  BattlePassLog().Warn("Sync failed for container '{}', using cached data as fallback: {}", ContainerId(), why);
  return BattlePassSyncResult{std::move(cached), true};
}

// What the player has once is never taken away by an answer that does not know of it yet.
static void NeverRevoke(const BattlePassData& local, BattlePassData& server, bool wasReported) {
  if (server.InfiniteClaimCount < local.InfiniteClaimCount) {
    if (wasReported) {
      BattlePassLog().Warn(
          "Never-revoke: server reported InfiniteClaimCount={} below local {}; keeping local. Persistent divergence "
          "means the server is not applying the reported count.",
          server.InfiniteClaimCount, local.InfiniteClaimCount);
    }
    server.InfiniteClaimCount = local.InfiniteClaimCount;
  }
  for (auto& [id, track] : server.Tracks) {
    const auto known = local.Tracks.find(id);
    if (known == local.Tracks.end()) continue;
    for (BattlePassMilestoneData& milestone : track.Milestones) {
      const auto isClaimed = [&](const BattlePassMilestoneData& one) {
        return one.Num == milestone.Num && one.IsClaimed;
      };
      if (milestone.IsClaimed || std::ranges::none_of(known->second.Milestones, isClaimed)) continue;
      if (wasReported) {
        BattlePassLog().Warn(
            "Never-revoke: server still reports track='{}' milestone={} as Unclaimed after it was reported Claimed; "
            "keeping local Claimed.",
            id, milestone.Num);
      }
      milestone.IsClaimed = true;
    }
  }
}

// Gives the answer with what the player had already.
BattlePassContainerHandler::Data BattlePassContainerHandler::Apply(BattlePassData data, bool isSync) {
  Data now;
  std::map<std::string, int> reported;
  {
    const std::lock_guard lock(cache_->Content());
    if (const Data local = CurrentData()) NeverRevoke(*local, data, isSync);
    now = std::make_shared<const BattlePassData>(std::move(data));
    if (isShutDown_ || cache_->IsDeleted()) return now;  // too late: another season or another player
    current_ = now;
    reported = cache_->Containers[ContainerId()].LastStepReported;
    Keep(*now, isSync);
  }
  ReportSteps(*now, reported);
  caches_->RequestFlush<BattlePassDataCache>();
  RaiseLogged(OnDataUpdated, BattlePassLog(), "OnDataUpdated subscriber threw; continuing.", now);
  return now;
}

void BattlePassContainerHandler::Keep(const BattlePassData& data, bool isSync) {  // with the lock
  BattlePassContainerRecord& record = cache_->Containers[ContainerId()];
  record.InstanceId = BackendInstanceId();
  record.HasSyncedOnce = true;
  record.Data = data;
  if (isSync && needs_->trustedTime) record.LastSyncTrustedAtUtc = needs_->trustedTime->TrustedUtcNow();
  std::erase_if(record.LastStepReported, [&](const auto& entry) { return !data.Tracks.contains(entry.first); });
  for (const auto& [id, track] : data.Tracks) {
    const int step = data.HighestSatisfiedStep(id);
    if (track.Locked || step < 0) continue;
    int& reported = record.LastStepReported.try_emplace(id, step).first->second;
    reported = std::max(reported, step);
  }
}

void BattlePassContainerHandler::ReportSteps(const BattlePassData& data, const std::map<std::string, int>& reported) {
  for (const auto& [id, track] : data.Tracks) {
    const int step = data.HighestSatisfiedStep(id);
    const auto known = reported.find(id);
    if (track.Locked || step < 0 || (known != reported.end() && known->second >= step)) continue;
    const auto event =
        BattlePassStepReached(data, id, step, needs_->featureInstanceOf(ContainerId()), needs_->premiumTrackId);
    NakamaAnalyticsTracker::Send("qb_battlepass_step_reached", KelEventContext::Build(event));
  }
}

void BattlePassContainerHandler::Shutdown() {
  {
    const std::lock_guard lock(cache_->Content());
    isShutDown_ = true;
    current_ = Data();
  }
  OnDataUpdated.RemoveAll();
}

// ---- unlocks that the server has not confirmed ----

std::vector<PendingTrackUnlock> BattlePassContainerHandler::PendingUnlocks() const {
  const std::lock_guard lock(unlocks_->Content());
  std::vector<PendingTrackUnlock> ours;
  std::ranges::copy_if(unlocks_->Unlocks, std::back_inserter(ours),
                       [&](const PendingTrackUnlock& unlock) { return unlock.ContainerId == ContainerId(); });
  return ours;
}

// An unlock of the last season must not open a track of this one.
std::vector<PendingTrackUnlock> BattlePassContainerHandler::DiscardOldUnlocks() {
  std::vector<PendingTrackUnlock> old;
  for (const PendingTrackUnlock& unlock : PendingUnlocks()) {
    if (!base::IsBlank(unlock.InstanceId) && unlock.InstanceId != BackendInstanceId()) old.push_back(unlock);
  }
  const std::lock_guard lock(unlocks_->Content());
  for (const PendingTrackUnlock& unlock : old) {
    std::erase(unlocks_->Unlocks, unlock);
    unlocks_->Discarded.push_back(unlock);
    BattlePassLog().Error(
        "The unlock of track '{}' in container '{}' belongs to instance '{}', and now '{}' runs: it is not sent any "
        "more, and kept among the discarded ones.",
        unlock.TrackId, unlock.ContainerId, unlock.InstanceId, BackendInstanceId());
  }
  return old;
}

base::SharedTask<> BattlePassContainerHandler::RecoverPendingUnlocksAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  if (!WasListed) co_return;
  const std::vector<PendingTrackUnlock> discarded = DiscardOldUnlocks();
  bool hasChanged = !discarded.empty();
  const bool isOnline = !needs_->connectivity || needs_->connectivity->CurrentState() == sdk::NetworkState::Connected;
  if (needs_->isOnlineReady() && isOnline) {
    double waited = 0;
    for (const PendingTrackUnlock& unlock : PendingUnlocks()) {
      if (co_await ReplayAsync(unlock, waited, token).Anywhere()) {
        hasChanged = true;
      } else {
        BattlePassLog().Warn(
            "Pending track unlock '{}' was not recovered during this sync; will retry on the next SyncAsync.",
            unlock.TrackId);
      }
    }
  }
  if (!hasChanged) co_return;
  const base::SharedTask<> writing = caches_->FlushNowAsync<BattlePassPendingUnlockCache>();
  co_await base::Settled(writing).Anywhere();
  if (writing.Failure()) {
    BattlePassLog().Warn(
        "Pending unlock cache flush failed on container '{}': {}. It will be retried on the next write.", ContainerId(),
        base::MessageOf(writing.Failure()));
    co_return;  // what is not written is not announced
  }
  for (const PendingTrackUnlock& unlock : discarded) reportDiscarded_(unlock);
}

base::SharedTask<bool> BattlePassContainerHandler::ReplayAsync(PendingTrackUnlock unlock, double& waited,
                                                               base::CancellationToken token) {
  constexpr int attempts = 5;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    const double delay = LiveOpsRetryPolicy::GetInlineDelayBeforeAttempt(attempt);
    if (waited + delay > recoverMaxElapsed) co_return false;
    if (delay > 0) co_await base::Delay(std::lround(delay * 1000), token).Anywhere();
    waited += delay;
    const auto unlocking = needs_->client->UnlockTrackAsync(BackendInstanceId(), unlock.TrackId, token);
    co_await base::Settled(unlocking).Anywhere();
    if (unlocking.HasSucceeded()) {
      Apply(unlocking.Result(), false);
      const std::lock_guard lock(unlocks_->Content());
      std::erase(unlocks_->Unlocks, unlock);
      co_return true;
    }
    const std::exception_ptr error = unlocking.Failure();
    if (LiveOpsCallerCancellation::IsCallerCancellation(error, token)) std::rethrow_exception(error);
    BattlePassLog().Warn("Pending track unlock recovery failed for '{}' on container '{}' (attempt {}): {}.",
                         unlock.TrackId, ContainerId(), attempt + 1, base::MessageOf(error));
    if (!LiveOpsRetryPolicy::IsTransient(error)) co_return false;
  }
  co_return false;
}

}  // namespace server
