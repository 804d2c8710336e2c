#include "server/liveops/dailyrewards/DailyRewardContainerHandler.h"

#include <algorithm>

#include "server/liveops/LiveOpsEvents.h"
#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {
using enum DailyRewardTrackGoalStatus;

DailyRewardContainerHandler::DailyRewardContainerHandler(std::string containerId,
                                                         std::shared_ptr<IDailyRewardsClient> client,
                                                         std::function<bool()> isAuthenticated,
                                                         std::shared_ptr<LiveOpsCaches> caches)
    : LiveOpsContainerHandler("Daily Rewards", DailyRewardsLog(), std::move(containerId), std::move(caches)),
      client_(std::move(client)),
      isAuthenticated_(std::move(isAuthenticated)),
      pending_(caches_->Get<PendingDailyRewardClaimsCache>()) {}

// ---- syncing ----

base::SharedTask<DailyRewardContainerHandler::Result> DailyRewardContainerHandler::SyncAsync(
    base::CancellationToken token) {
  const Data known = CurrentData();
  if (!isAuthenticated_() || !client_->IsReady()) {
    if (known) co_return UseCache(*known, "not ready");
    const std::string why = isAuthenticated_()
                                ? "IDailyRewardsClient is not initialized. Initialize the Daily Rewards module first."
                                : "User is not authenticated to Nakama. Authenticate before using Daily Rewards.";
    co_return sdk::Error(DailyRewardError::NotReady, why);
  }
  LiveOpsRetryPolicy policy{.maxAttempts = known ? 1 : 2, .operationLabel = "Daily Rewards sync"};
  policy.cancelledMessage = "Daily Rewards sync was cancelled.";
  policy.logRetry = [id = containerId_](int, const std::exception_ptr& error) {
    DailyRewardsLog().Warn("Sync failed for container '{}' ({}). Retrying once.", id, base::MessageOf(error));
  };
  const auto ask = [this](base::CancellationToken stop) { return client_->SyncAsync(containerId_, stop); };
  const auto result =
      co_await LiveOpsRetry::ExecuteAsync<std::optional<DailyRewardData>, DailyRewardError>(ask, policy, token)
          .Anywhere();
  if (result.IsSuccess()) {
    Apply(result.Value().value_or(DailyRewardData()));  // without data there is neither streak nor track any more
    co_return DailyRewardSyncResult();
  }
  const auto& error = result.GetError();
  const Data latest = CurrentData();  // another sync may have ended meanwhile
  if (latest && error.GetCode() == DailyRewardError::RequestFailed) co_return UseCache(*latest, error.Message());
  co_return error;
}

DailyRewardContainerHandler::Result DailyRewardContainerHandler::UseCache(const DailyRewardData& cached,
                                                                          const std::string& why) {
  DailyRewardsLog().Warn("Sync failed for container '{}', using cached data as fallback: {}", containerId_, why);
  Apply(cached);
  return DailyRewardSyncResult{.FromCache = true};
}

// ---- what has changed ----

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

void DailyRewardContainerHandler::Apply(DailyRewardData data) {
  Data before, now;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsOver()) return;
    before = CurrentData();
    Set(std::move(data));
    now = CurrentData();
  }
  caches_->RequestFlush<DailyRewardDataCache>();  // also unchanged: the last write may have failed
  RaiseLogged(OnDataUpdated, DailyRewardsLog(), "OnDataUpdated subscriber threw; continuing.", now);
  std::set<Goal> claimed;
  if (before) {
    const bool isSameStatus = before->Streak && now->Streak && before->Streak->Status == now->Streak->Status;
    if (now->Streak && !isSameStatus)
      RaiseLogged(OnStreakStatusChanged, DailyRewardsLog(), "OnStreakStatusChanged subscriber threw; continuing.",
                  *now->Streak);
    for (const DailyRewardTrack& track : now->Tracks) CompareTrack(track, FindTrack(*before, track.TrackId), claimed);
  }
  RecoverPendingClaims(*now, claimed);
  if (!hasAnnounced_.exchange(true))
    RaiseLogged(OnFirstInitialized, DailyRewardsLog(), "OnFirstInitialized subscriber threw; continuing.");
}

void DailyRewardContainerHandler::CompareTrack(const DailyRewardTrack& track, const DailyRewardTrack* previous,
                                               std::set<Goal>& claimed) {
  for (const DailyRewardTrackGoal& goal : track.Steps) {
    const DailyRewardTrackGoal* earlier = FindGoal(previous, goal.StepNum);
    const DailyRewardTrackGoalStatus was = earlier ? earlier->Status : NotReached;
    if (was == Claimed) continue;
    if (was == NotReached && goal.Status == Unclaimed)
      RaiseLogged(OnGoalBecameClaimable, DailyRewardsLog(), "OnGoalBecameClaimable subscriber threw; continuing.",
                  track.TrackId, goal);
    if (goal.Status != Claimed) continue;
    RaiseLogged(OnGoalClaimed, DailyRewardsLog(), "OnGoalClaimed subscriber threw; continuing.", track.TrackId, goal);
    claimed.emplace(track.TrackId, goal.StepNum);
  }
  if (IsComplete(&track) && !IsComplete(previous))
    RaiseLogged(OnTrackCompleted, DailyRewardsLog(), "OnTrackCompleted subscriber threw; continuing.", track.TrackId);
}

// A claim that the game was not told of before it ended: it hears now, and only then is the claim forgotten.
void DailyRewardContainerHandler::RecoverPendingClaims(const DailyRewardData& data, const std::set<Goal>& claimed) {
  std::vector<PendingClaim> settled;
  std::vector<std::pair<std::string, DailyRewardTrackGoal>> recovered;
  {
    const std::lock_guard lock(pending_->Content());
    const auto isSettled = [&](const PendingClaim& claim) {
      if (claim.ContainerId != containerId_) return false;
      const DailyRewardTrackGoal* goal = FindGoal(FindTrack(data, claim.TrackId), claim.StepNum);
      if (!goal || goal->Status != Claimed) return false;
      if (!claimed.contains({claim.TrackId, claim.StepNum})) recovered.emplace_back(claim.TrackId, *goal);
      return true;
    };
    std::ranges::copy_if(pending_->Claims, std::back_inserter(settled), isSettled);
  }
  if (settled.empty()) return;
  for (const auto& [track, goal] : recovered) {
    DailyRewardsClaimsLog().Info("Recovering pending reward: container={} track={} step={}", containerId_, track,
                                 goal.StepNum);
    RaiseLogged(OnGoalClaimed, DailyRewardsLog(), "OnGoalClaimed subscriber threw; continuing.", track, goal);
  }
  {
    const std::lock_guard lock(pending_->Content());
    for (const PendingClaim& claim : settled) std::erase(pending_->Claims, claim);
  }
  caches_->RequestFlush<PendingDailyRewardClaimsCache>();
}

void DailyRewardContainerHandler::Shutdown() {
  ForgetData();
  OnDataUpdated.RemoveAll();
  OnStreakStatusChanged.RemoveAll();
  OnGoalBecameClaimable.RemoveAll();
  OnGoalClaimed.RemoveAll();
  OnTrackCompleted.RemoveAll();
  OnFirstInitialized.RemoveAll();
}

}  // namespace server
