#include "server/liveops/battlepass/BattlePassContainerHandler.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/liveops/battlepass/BattlePassDataInspection.h"
#include "server/liveops/battlepass/BattlePassLogger.h"

namespace server {
using Policy = BattlePassUnlockRetryPolicy;

static std::vector<BattlePassClaimedMilestoneRef> ClaimedIn(const BattlePassData& data) {
  std::vector<BattlePassClaimedMilestoneRef> claimed;
  for (const auto& one :
       BattlePassDataInspection::GetMilestonesByStatus(data, "", BattlePassMilestoneStatus::Claimed)) {
    claimed.push_back({one.TrackId, one.MilestoneNum});
  }
  return claimed;
}

BattlePassContainerHandler::BattlePassContainerHandler(
    IBattlePassService::Mapping mapping, std::shared_ptr<const BattlePassNeeds> needs,
    std::shared_ptr<LiveOpsCaches> caches, std::function<void(const BattlePassDiscardedUnlock&)> reportDiscarded)
    : LiveOpsContainerHandler(BattlePassLog(), std::move(mapping.ContainerId), std::move(caches),
                              needs ? needs->trustedTime : nullptr),
      instanceId_(std::move(mapping.InstanceId)),
      needs_(base::Given(std::move(needs), "needs")),
      unlocks_(base::Given(caches_->Get<BattlePassPendingUnlockCache>(), "pendingUnlockCache")),
      reportDiscarded_(base::Given(std::move(reportDiscarded), "reportDiscarded")) {
  base::Given(needs_->client, "client");
  base::Given(needs_->isOnlineReady, "isOnlineReady");
  delayBeforeAttempt_ = needs_->delayBeforeAttempt ? needs_->delayBeforeAttempt : Policy::GetInlineDelayBeforeAttempt;
  const Data data = CurrentData();
  if (data && (data->InfiniteClaimCount > 0 || !ClaimedIn(*data).empty())) NoteChange();
}

bool BattlePassContainerHandler::HasSyncedOnce() const {
  const std::lock_guard lock(cache_->Content());
  return cache_->HasSyncedOnce(ContainerId());
}

// ---- syncing ----

base::FreeTask<BattlePassContainerHandler::Answer> BattlePassContainerHandler::AskServerAsync(
    std::map<std::string, int> balance, base::CancellationToken token) {
  const Data data = CurrentData();
  reported_.Exchange(data);
  const BattlePassData known = data ? *data : BattlePassData();
  return needs_->client->SyncAsync(BackendInstanceId(), balance, ClaimedIn(known), known.InfiniteClaimCount, token);
}

bool BattlePassContainerHandler::HasUntoldChanges() const {
  const auto isOurs = [this](const PendingTrackUnlock& unlock) { return unlock.ContainerId == ContainerId(); };
  return LiveOpsContainerHandler::HasUntoldChanges() || untoldBalance_.Get() || unlocks_->HasUnlock(isOurs);
}

void BattlePassContainerHandler::KeepBalanceOf(const BattlePassContainerHandler& earlier) {
  if (earlier.instanceId_ == instanceId_ && earlier.IsForThisPlayer())
    untoldBalance_.Exchange(earlier.untoldBalance_.Get());
}

base::FreeTask<BattlePassContainerHandler::Result> BattlePassContainerHandler::SyncAsync(
    base::CancellationToken token) {
  return SyncAsync(untoldBalance_.Get(), 1, std::move(token));
}

base::FreeTask<BattlePassContainerHandler::Result> BattlePassContainerHandler::SyncAsync(
    std::map<std::string, int> balance, base::CancellationToken token) {
  const Balance wanted = balance.empty() ? nullptr : std::make_shared<const Balance::element_type>(std::move(balance));
  if (wanted) untoldBalance_.Exchange(wanted);
  return SyncAsync(wanted, Policy::RecoverMaxAttempts, std::move(token));
}

base::FreeTask<BattlePassContainerHandler::Result> BattlePassContainerHandler::SyncAsync(
    Balance balance, int unlockAttempts, base::CancellationToken token) {
  const auto recovering = co_await base::Settled(RecoverPendingUnlocksAsync(unlockAttempts, token));
  if (recovering.Failure()) {
    if (LiveOpsCallerCancellation::IsCallerCancellation(recovering.Failure(), token)) {
      co_return sdk::Error(BattlePassError::Cancelled, recovering.Failure());
    }
    std::rethrow_exception(recovering.Failure());
  }
  if (const auto reason = ReasonNotToAsk({}, needs_->isOnlineReady())) co_return WithoutAnswer(*reason);
  BattlePassLog().Info("Syncing battle pass container '{}'", ContainerId());
  const auto ask = [this, balance](base::CancellationToken stop) {
    return AskServerAsync(balance ? *balance : Balance::element_type(), stop);
  };
  const auto hasData = [](const Answer& answer) { return answer.has_value(); };
  int question = 0;
  const int changes = Changes();
  const auto answer = co_await AskAsync<Answer>(ask, question, token, hasData);
  if (answer.IsFailure()) co_return WithoutAnswer(answer.GetError());
  NoteTold(changes);
  if (balance && balance == untoldBalance_.Get()) untoldBalance_.Exchange(nullptr);
  co_return ApplySyncedData(answer.Value(), question, true);
}

// Keeps claims that the server's answer does not include yet: a claimed reward never becomes unclaimed again.
static void MergeNeverRevoke(const BattlePassData& local, BattlePassData& server, bool wasReported) {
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
    for (auto& [num, milestone] : track.Milestones) {
      const auto before = known->second.Milestones.find(num);
      const bool wasClaimed = before != known->second.Milestones.end() && before->second.IsClaimed();
      if (milestone.IsClaimed() || !wasClaimed) continue;
      if (wasReported) {
        BattlePassLog().Warn(
            "Never-revoke: server still reports track='{}' milestone={} as Unclaimed after it was reported Claimed; "
            "keeping local Claimed.",
            id, num);
      }
      milestone.Status = BattlePassMilestoneStatus::Claimed;
    }
  }
}

// ---- the state ----

BattlePassContainerHandler::Result BattlePassContainerHandler::ApplySyncedData(Answer data, int question, bool isSync) {
  using enum BattlePassError;
  if (!data) return sdk::Error(RequestFailed, std::string("Server returned null battle pass data."));
  try {
    return BattlePassSyncResult::FromServer(Apply(std::move(*data), question, isSync));
  } catch (...) {
    return sdk::Error(RequestFailed, std::current_exception());
  }
}

// Returns the state after the answer was merged with local claims and subscribers have reacted.
BattlePassContainerHandler::Data BattlePassContainerHandler::Apply(BattlePassData data, int question, bool isSync) {
  const auto held = caches_->Hold();
  Data now;
  Steps steps;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsTooLate(question)) return InPlaceOfLate(std::move(data));
    // The server cannot know of claims made since the request was sent.
    if (const Data local = CurrentData()) MergeNeverRevoke(*local, data, isSync && local == reported_.Get());
    now = std::make_shared<const BattlePassData>(std::move(data));
    Set(now);
    cache_->HasSyncedOnceByContainerId[ContainerId()] = true;
    if (isSync) moments_.Note(cache_->LastSyncTrustedAtUtcByContainerId);
    steps = NewSteps(*now);
  }
  ReportSteps(*now, steps);
  TryOrLog("Battle Pass cache flush scheduling failed after applying server data; continuing with OnDataUpdated.",
           [&] { caches_->RequestCacheFlush<BattlePassDataCache>(); });
  RaiseLogged(OnDataUpdated, BattlePassLog(), "OnDataUpdated subscriber threw; continuing.", now);
  return Latest(now);
}

void BattlePassContainerHandler::Shutdown() {
  IsListed = false;  // pending unlocks belong to the next handler, possibly in another season
  ForgetData();
  OnDataUpdated.RemoveAll();
}

// ---- steps ----

// Returns the steps that were not reported yet, and marks them as reported. Call with the lock held.
BattlePassContainerHandler::Steps BattlePassContainerHandler::NewSteps(const BattlePassData& data) {
  auto& told = cache_->LastStepReachedEmittedByContainerAndTrack[ContainerId()];
  std::erase_if(told, [&](const auto& entry) { return !data.Tracks.contains(entry.first); });
  Steps steps;
  // Without the server's list the feature instance is unknown; the steps are reported once it is listed.
  if (!needs_->trackers || !IsListed) return steps;
  for (const auto& [id, track] : data.Tracks) {
    const int step = BattlePassStepReachedPayloadBuilder::ComputeHighestSatisfiedStepIndex0Based(id, &data);
    const auto known = told.find(id);
    if (track.Locked || step < 0 || (known != told.end() && known->second >= step)) continue;
    told[id] = step;
    steps.emplace_back(id, step);
  }
  return steps;
}

void BattlePassContainerHandler::ReportSteps(const BattlePassData& data, const Steps& steps) const {
  for (const auto& [id, step] : steps) {
    TryOrLog("qb_battlepass_step_reached emission failed; continuing with flush and OnDataUpdated.", [&] {
      const std::string instance = needs_->featureInstanceOf ? needs_->featureInstanceOf(ContainerId()) : "";
      needs_->trackers->NotifyLiveOpsStepReachedBattlePass(BattlePassStepReachedPayloadBuilder::CreateEvent(
          id, step, &data, base::IsBlank(instance) ? "" : instance, "battle_pass", needs_->premiumTrackId));
    });
  }
}

// ---- unlocks that the server has not confirmed ----

base::FreeTask<> BattlePassContainerHandler::RecoverPendingUnlocksAsync(int attempts, base::CancellationToken token) {
  token.ThrowIfCancelled();
  if (!IsListed) co_return;  // the season may be over
  co_await WriteAndReportAsync(QuarantineForeignInstanceUnlocks());
  const bool isOnline = !needs_->connectivity || needs_->connectivity->CurrentState() == sdk::NetworkState::Connected;
  if (isOnline && needs_->isOnlineReady() && IsForThisPlayer()) co_await ReplayPendingUnlocksAsync(attempts, token);
}

// Reports unlocks as soon as they are written, since the rest of the recovery may be cancelled.
base::FreeTask<> BattlePassContainerHandler::WriteAndReportAsync(Discarded discarded) {
  if (discarded.empty() || !co_await FlushUnlocksAsync()) co_return;
  const auto held = caches_->Hold();
  for (const BattlePassDiscardedUnlock& unlock : discarded) {
    if (!caches_->AreGone()) reportDiscarded_(unlock);  // otherwise the unlock would be reported to the next player
  }
}

// Moves a refused unlock to the discarded list, since the player may have paid for it.
BattlePassContainerHandler::Discarded BattlePassContainerHandler::DiscardRefused(const PendingTrackUnlock& unlock) {
  BattlePassLog().Error(
      "The server has not opened track '{}' of container '{}' in instance '{}': the unlock will not be replayed. It "
      "stays in the list of discarded unlocks, and OnPendingUnlockDiscarded reports it, so that the game can "
      "compensate the player.",
      unlock.TrackId, unlock.ContainerId, BackendInstanceId());
  return unlocks_->Discard([&](const PendingTrackUnlock& one) { return one == unlock; });
}

// Discards unlocks of an earlier season: they must not open a track of this one.
BattlePassContainerHandler::Discarded BattlePassContainerHandler::QuarantineForeignInstanceUnlocks() {
  const Discarded old = unlocks_->Discard([&](const PendingTrackUnlock& unlock) {
    return unlock.ContainerId == ContainerId() && !base::IsBlank(unlock.InstanceId) &&
           unlock.InstanceId != BackendInstanceId();
  });
  for (const BattlePassDiscardedUnlock& unlock : old) {
    BattlePassLog().Error(
        "The unlock of track '{}' in container '{}' was made in instance '{}', and now '{}' runs: it will not be "
        "replayed. It stays in the list of discarded unlocks, and OnPendingUnlockDiscarded reports it, so that the "
        "game can compensate the player.",
        unlock.TrackId, unlock.ContainerId, unlock.InstanceId, BackendInstanceId());
  }
  return old;
}

base::FreeTask<> BattlePassContainerHandler::ReplayPendingUnlocksAsync(int attempts, base::CancellationToken token) {
  const auto isOurs = [this](const PendingTrackUnlock& unlock) { return unlock.ContainerId == ContainerId(); };
  double waited = 0;
  for (const PendingTrackUnlock& unlock : unlocks_->FindUnlocks(isOurs)) {
    token.ThrowIfCancelled();
    if (waited >= Policy::RecoverMaxElapsed) {
      BattlePassLog().Warn(
          "Pending track unlock recovery budget exhausted for container '{}'; remaining entries will retry on the next "
          "SyncAsync.",
          ContainerId());
      break;
    }
    if (co_await ReplayAsync(unlock, attempts, waited, token)) continue;
    BattlePassLog().Warn(
        "Pending track unlock '{}' was not recovered during this sync; will retry on the next SyncAsync.",
        unlock.TrackId);
  }
}

// An answer without any tracks is not a refusal.
static bool HasRefused(const BattlePassData& answer, const std::string& trackId) {
  const auto track = answer.Tracks.find(trackId);
  return !answer.Tracks.empty() && (track == answer.Tracks.end() || track->second.Locked);
}

// Returns whether the server has answered the unlock. The file is updated at once, since the rest of the recovery may
// be cancelled.
base::FreeTask<bool> BattlePassContainerHandler::ReplayAsync(PendingTrackUnlock unlock, int attempts, double& waited,
                                                             base::CancellationToken token) {
  for (int attempt = 0; attempt < attempts; ++attempt) {
    const double delay = attempt > 0 ? delayBeforeAttempt_(attempt) : 0;
    if (waited + delay > Policy::RecoverMaxElapsed) co_return false;
    if (delay > 0) co_await base::Delay(std::lround(delay * 1000), token);
    waited += delay;
    if (!IsListed || !IsForThisPlayer()) co_return false;
    BattlePassLog().Info("Recovering pending track unlock '{}' (attempt {}).", unlock.TrackId, attempt + 1);
    const int question = NextQuestion();
    const auto ask = [&] { return needs_->client->UnlockTrackAsync(BackendInstanceId(), unlock.TrackId, token); };
    const auto unlocking = co_await base::Settled(sdk::InvokeAsync(ask));
    if (unlocking.HasSucceeded()) {
      const auto held = caches_->Hold();
      const Answer answer = unlocking.Result();
      if (ApplySyncedData(answer, question, false).IsSuccess()) {
        if (HasRefused(*answer, unlock.TrackId)) {
          co_await WriteAndReportAsync(DiscardRefused(unlock));
          co_return true;
        }
        unlocks_->RemoveUnlock(unlock);
        co_await FlushUnlocksAsync();
        co_return true;
      }
      BattlePassLog().Warn(
          "Pending track unlock recovery received server data but local update failed for '{}'; the pending entry will "
          "retry on the next SyncAsync.",
          unlock.TrackId);
      co_return false;
    }
    const std::exception_ptr error = unlocking.Failure();
    if (LiveOpsCallerCancellation::IsCallerCancellation(error, token)) std::rethrow_exception(error);
    BattlePassLog().Warn("Pending track unlock recovery failed for '{}' on container '{}' (attempt {}): {}.",
                         unlock.TrackId, ContainerId(), attempt + 1, base::Describe(error));
    if (!Policy::IsTransient(error)) co_return false;
  }
  co_return false;
}

base::FreeTask<bool> BattlePassContainerHandler::FlushUnlocksAsync() {
  const auto writing = co_await base::Settled(caches_->FlushCacheImmediatelyAsync<BattlePassPendingUnlockCache>());
  if (!writing.Failure()) co_return true;
  BattlePassLog().Warn(
      "Pending unlock cache flush failed after recovery/quarantine on container '{}': {}. In-memory state is correct; "
      "it will be retried on the next write.",
      ContainerId(), base::Describe(writing.Failure()));
  co_return false;
}

}  // namespace server
