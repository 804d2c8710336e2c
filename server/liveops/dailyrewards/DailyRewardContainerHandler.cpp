#include "server/liveops/dailyrewards/DailyRewardContainerHandler.h"

#include <algorithm>

#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {
using enum DailyRewardTrackGoalStatus;

DailyRewardContainerHandler::DailyRewardContainerHandler(std::string containerId,
                                                         std::shared_ptr<IDailyRewardsClient> client,
                                                         std::function<bool()> isAuthenticated,
                                                         std::shared_ptr<LiveOpsCaches> caches)
    : LiveOpsContainerHandler(DailyRewardsLog(), std::move(containerId), std::move(caches)),
      client_(base::Given(std::move(client), "client")),
      isAuthenticated_(base::Given(std::move(isAuthenticated), "isAuthenticated")),
      pending_(base::Given(caches_->Get<PendingDailyRewardClaimsCache>(), "pendingCache")),
      isInitialized_(HasWarmDataCache()) {}

bool DailyRewardContainerHandler::HasWarmDataCache() const {
  const std::lock_guard lock(cache_->Content());
  return cache_->DataByContainerId.contains(containerId_);
}

// ---- syncing ----

std::optional<sdk::Error<DailyRewardError>> DailyRewardContainerHandler::TryGetOnlineNotReadyError() const {
  if (!isAuthenticated_() || !IsForThisPlayer()) {
    const std::string why = "User is not authenticated to Nakama. Authenticate before using Daily Rewards.";
    return sdk::Error(DailyRewardError::NotReady, why);
  }
  if (client_->IsReady()) return {};
  const std::string why = "IDailyRewardsClient is not initialized. Initialize the Daily Rewards module first.";
  return sdk::Error(DailyRewardError::NotReady, why);
}

base::FreeTask<DailyRewardContainerHandler::SyncReport> DailyRewardContainerHandler::SyncReportingCacheAsync(
    base::CancellationToken token) {
  if (const auto notReady = TryGetOnlineNotReadyError()) {
    if (!HasWarmDataCache()) co_return SyncReport{*notReady};
    DailyRewardsLog().Warn("Sync skipped for container '{}' (not ready); using cached data as fallback.", containerId_);
    co_return SyncReport{ApplySyncedData(nullptr, FromCache), true};
  }
  DailyRewardsLog().Info("Syncing container '{}'", containerId_);
  LiveOpsRetryPolicy policy{.maxAttempts = HasWarmDataCache() ? 1 : 2, .operationLabel = "Daily Rewards sync"};
  policy.cancelledMessage = "Daily Rewards sync was cancelled.";
  policy.logRetry = [id = containerId_](int, const std::exception_ptr& error) {
    DailyRewardsLog().Warn("Sync failed for container '{}' ({}). Retrying once.", id, base::Describe(error));
  };
  int question = 0;
  const auto ask = [this, &question](base::CancellationToken stop) {
    CheckPlayer();
    question = NextQuestion();
    return client_->SyncAsync(containerId_, stop);
  };
  const auto answer =
      co_await LiveOpsRetry::ExecuteAsync<std::optional<DailyRewardData>, DailyRewardError>(ask, policy, token);
  if (answer.IsSuccess()) {
    const auto& data = answer.Value();
    co_return SyncReport{ApplySyncedData(data ? std::make_shared<const DailyRewardData>(*data) : nullptr, question)};
  }
  const auto& error = answer.GetError();
  if (error.GetCode() == DailyRewardError::Cancelled) co_return SyncReport{error};
  if (policy.maxAttempts > 1) {
    DailyRewardsLog().Warn("Sync retry failed for container '{}' ({}).", containerId_, error.Describe());
  }
  if (!HasWarmDataCache()) co_return SyncReport{error};  // another sync may have succeeded in the meantime
  DailyRewardsLog().Warn("Sync failed for container '{}', using cached data as fallback: {}", containerId_,
                         error.Describe());
  co_return SyncReport{ApplySyncedData(nullptr, FromCache), true};
}

// With `question` FromCache, the stored state counts and `data` is ignored.
DailyRewardContainerHandler::Result DailyRewardContainerHandler::ApplySyncedData(Data data, int question) {
  try {
    if (!ProcessDataUpdate(std::move(data), question)) return CurrentData();
  } catch (...) {
    const std::exception_ptr cause = std::current_exception();
    const base::InvalidOperation failure(
        base::Format("Failed to apply synced data for container '{}': {}", containerId_, base::MessageOf(cause)),
        cause);
    return sdk::Error(DailyRewardError::RequestFailed, std::make_exception_ptr(failure));
  }
  if (!isInitialized_.exchange(true)) {
    DailyRewardsLog().Info("Container '{}' initialized ({})", containerId_,
                           question == FromCache ? "cache fallback" : "gRPC");
  }
  if (!hasAnnounced_.exchange(true)) {
    RaiseNext(OnFirstInitialized, "OnFirstInitialized subscriber threw; continuing.");
  }
  return CurrentData();
}

// ---- finding the changes ----

template <class List, class Matches>
static auto FindIn(const List& list, Matches matches) {
  const auto found = std::ranges::find_if(list, matches);
  return found != list.end() ? &*found : nullptr;
}
static const DailyRewardTrack* FindTrack(const DailyRewardData& data, const std::string& id) {
  return FindIn(data.Tracks, [&](const DailyRewardTrack& track) { return track.TrackId == id; });
}
static const DailyRewardTrackGoal* FindGoal(const DailyRewardTrack* track, int step) {
  return track ? FindIn(track->Steps, [&](const DailyRewardTrackGoal& goal) { return goal.StepNum == step; }) : nullptr;
}
static bool IsComplete(const DailyRewardTrack* track) {
  const auto isClaimed = [](const DailyRewardTrackGoal& goal) { return goal.Status == Claimed; };
  return track && !track->Steps.empty() && std::ranges::all_of(track->Steps, isClaimed);
}

// Returns false if the container is no longer bound, another player has signed in, or a later request was answered
// already.
bool DailyRewardContainerHandler::ProcessDataUpdate(Data data, int question) {
  const bool isAnswer = question != FromCache;
  const auto held = caches_->Hold();
  Data before;
  std::vector<Goal> settled;
  {
    const std::lock_guard lock(cache_->Content());
    if (isAnswer ? IsTooLate(question) : IsOver()) return false;
    before = CurrentData();
    if (isAnswer) {
      Set(data);
    } else {
      data = before;
    }
    if (data) settled = TakeSettledClaims(*data);
  }
  // Written even if nothing has changed, since the last write may have failed.
  if (isAnswer) caches_->RequestCacheFlush<DailyRewardDataCache>();
  RaiseLogged(OnDataUpdated, DailyRewardsLog(), "OnDataUpdated subscriber threw; continuing.", data);
  if (!data) return true;
  std::set<Goal> claimed;
  if (before) {
    const bool isSameStatus = before->Streak && data->Streak && before->Streak->Status == data->Streak->Status;
    if (data->Streak && !isSameStatus) {
      RaiseNext(OnStreakStatusChanged, "OnStreakStatusChanged subscriber threw; continuing.", *data->Streak);
    }
    for (const DailyRewardTrack& track : data->Tracks) UpdateTrack(track, FindTrack(*before, track.TrackId), claimed);
  }
  RecoverPendingClaims(*data, settled, std::move(claimed));
  return true;
}

void DailyRewardContainerHandler::UpdateTrack(const DailyRewardTrack& track, const DailyRewardTrack* previous,
                                              std::set<Goal>& claimed) {
  for (const DailyRewardTrackGoal& goal : track.Steps) {
    const DailyRewardTrackGoal* earlier = FindGoal(previous, goal.StepNum);
    const DailyRewardTrackGoalStatus was = earlier ? earlier->Status : NotReached;
    if (was == Claimed) continue;
    if (was == NotReached && goal.Status == Unclaimed) {
      RaiseNext(OnGoalBecameClaimable, "OnGoalBecameClaimable subscriber threw; continuing.", track.TrackId, goal);
    }
    if (goal.Status != Claimed) continue;
    RaiseNext(OnGoalClaimed, "OnGoalClaimed subscriber threw; continuing.", track.TrackId, goal);
    claimed.emplace(track.TrackId, goal.StepNum);
  }
  if (IsComplete(&track) && !IsComplete(previous)) {
    RaiseNext(OnTrackCompleted, "OnTrackCompleted subscriber threw; continuing.", track.TrackId);
  }
}

// Removes and returns the pending claims that the server has confirmed. Called with the cache's lock held, so that only
// one of two simultaneous answers reports them.
std::vector<DailyRewardContainerHandler::Goal> DailyRewardContainerHandler::TakeSettledClaims(
    const DailyRewardData& data) {
  const std::lock_guard lock(pending_->Content());
  std::vector<Goal> settled;
  std::erase_if(pending_->Claims, [&](const PendingClaim& claim) {
    if (claim.ContainerId != containerId_) return false;
    const DailyRewardTrackGoal* goal = FindGoal(FindTrack(data, claim.TrackId), claim.StepNum);
    if (!goal || goal->Status != Claimed) return false;
    settled.emplace_back(claim.TrackId, claim.StepNum);
    return true;
  });
  return settled;
}

// Raises OnGoalClaimed for the confirmed claims that were not reported as new. The file is written only afterwards,
// since the program may end before.
void DailyRewardContainerHandler::RecoverPendingClaims(const DailyRewardData& data, const std::vector<Goal>& settled,
                                                       std::set<Goal> claimed) {
  if (settled.empty()) return;
  for (const auto& [track, step] : settled) {
    if (IsNextPlayerHere()) return;
    if (!claimed.emplace(track, step).second) continue;
    DailyRewardsClaimsLog().Info("Recovering pending reward: container={} track={} step={}", containerId_, track, step);
    RaiseNext(OnGoalClaimed, "OnGoalClaimed subscriber threw; continuing.", track,
              *FindGoal(FindTrack(data, track), step));
  }
  caches_->RequestCacheFlush<PendingDailyRewardClaimsCache>();
}

void DailyRewardContainerHandler::Shutdown() {
  ForgetData();
  isInitialized_ = hasAnnounced_ = false;
  OnDataUpdated.RemoveAll();
  OnStreakStatusChanged.RemoveAll();
  OnGoalBecameClaimable.RemoveAll();
  OnGoalClaimed.RemoveAll();
  OnTrackCompleted.RemoveAll();
  OnFirstInitialized.RemoveAll();
}

}  // namespace server
