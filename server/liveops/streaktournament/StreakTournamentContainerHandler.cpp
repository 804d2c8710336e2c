#include "server/liveops/streaktournament/StreakTournamentContainerHandler.h"

#include "server/core/NakamaAnalyticsTracker.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {
using enum StreakTournamentRaceStatus;

static const StreakTournamentRaceData* RaceOf(const IStreakTournamentContainer::Data& data) {
  return data && data->Race ? &*data->Race : nullptr;
}

StreakTournamentContainerHandler::StreakTournamentContainerHandler(std::string containerId,
                                                                   std::shared_ptr<const StreakTournamentNeeds> needs,
                                                                   std::shared_ptr<LiveOpsCaches> caches)
    : LiveOpsContainerHandler("Streak Tournament", StreakTournamentLog(), std::move(containerId), std::move(caches)),
      needs_(std::move(needs)) {
  const Data data = CurrentData();
  if (const auto* race = RaceOf(data)) lastClaimableMilestone_ = race->LastClaimedMilestoneNum;
  hasFinishedBefore_ = data && data->Status == Finished;
}

// ---- syncing ----

base::SharedTask<StreakTournamentContainerHandler::Result> StreakTournamentContainerHandler::SyncAsync(
    base::CancellationToken token) {
  if (const auto reason = ReasonNotToAsk(token, needs_->isOnlineReady())) co_return WithoutAnswer(*reason);
  if (needs_->connectivity->CurrentState() == sdk::NetworkState::Connected) {
    co_return co_await ExecuteSyncAsync(true, token).Anywhere();
  }
  const StreakTournamentSyncResult offline{.Status = StreakTournamentSyncStatus::OnlineRequired, .Data = CurrentData()};
  OnSyncCompleted.Raise(offline);
  co_return offline;
}

base::SharedTask<StreakTournamentContainerHandler::Result> StreakTournamentContainerHandler::ExecuteSyncAsync(
    bool mayBeginNextRace, base::CancellationToken token) {
  const auto ask = [this, input = BuildSyncInput()](base::CancellationToken stop) {
    return needs_->client->SyncAsync(input, stop);
  };
  const auto answer = co_await AskAsync<StreakTournamentClientSyncResult>(ask, token).Anywhere();
  if (answer.IsFailure()) co_return WithoutAnswer(answer.GetError());
  if (mayBeginNextRace && IsNextRaceDue(answer.Value())) co_return co_await ExecuteSyncAsync(false, token).Anywhere();
  Apply(answer.Value());
  const StreakTournamentSyncResult result{.Status = answer.Value().Status, .Data = CurrentData()};
  OnSyncCompleted.Raise(result);
  co_return result;
}

StreakTournamentSyncInput StreakTournamentContainerHandler::BuildSyncInput() const {
  const std::lock_guard lock(cache_->Content());
  const Data data = CurrentData();
  const StreakTournamentRaceData* race = RaceOf(data);
  if (claimedRaceCycleId_ && (!race || race->CycleId <= *claimedRaceCycleId_)) return {.ContainerId = containerId_};
  if (race) {
    return {containerId_, race->CycleId, race->Progress, race->CurrentMultiplierStep, race->LastClaimedMilestoneNum};
  }
  return {.ContainerId = containerId_, .CycleId = data && data->CurrentCycleInfo ? data->CurrentCycleInfo->CycleId : 0};
}

// The race of an earlier cycle is settled, and the server waits to be asked for the next one.
bool StreakTournamentContainerHandler::IsNextRaceDue(const StreakTournamentClientSyncResult& answer) {
  const auto& data = answer.Data;
  if (answer.Status != StreakTournamentSyncStatus::Ok || !data || !data->Race || data->Status != Finished) return false;
  if (!data->CurrentCycleInfo || data->CurrentCycleInfo->CycleId == data->Race->CycleId) return false;
  const std::lock_guard lock(cache_->Content());
  if (!IsOver()) claimedRaceCycleId_ = data->Race->CycleId;
  return !IsOver();
}

// ---- what the server's answer changes ----

void StreakTournamentContainerHandler::Apply(StreakTournamentClientSyncResult answer) {
  using enum StreakTournamentSyncStatus;
  if (answer.Status == StaleCycle) DropLocalRaceProgress();
  if (!answer.Data) return;
  const bool isBlocked = answer.Status == BlockedUnclaimed;
  if (isBlocked && (!answer.Data->Race || answer.Data->Status != Finished)) return;
  Install(*std::move(answer.Data), answer.Status != StaleCycle, !isBlocked);
}

void StreakTournamentContainerHandler::DropLocalRaceProgress() {
  {
    const std::lock_guard lock(cache_->Content());
    const Data data = CurrentData();
    if (IsOver() || !RaceOf(data)) return;
    StreakTournamentData without = *data;
    without.Race->Progress = without.Race->CurrentMultiplierStep = without.Race->LastClaimedMilestoneNum = 0;
    lastClaimableMilestone_ = 0;
    Set(std::move(without));
  }
  caches_->RequestFlush<StreakTournamentDataCache>();
}

static void KeepProgress(const StreakTournamentRaceData& local, StreakTournamentRaceData& race) {
  race.LastClaimedMilestoneNum = std::max(race.LastClaimedMilestoneNum, local.LastClaimedMilestoneNum);
  race.Progress = std::max(race.Progress, local.Progress);
  race.CurrentMultiplierStep = std::max(race.CurrentMultiplierStep, local.CurrentMultiplierStep);
}

void StreakTournamentContainerHandler::Install(StreakTournamentData data, bool isAuthoritative, bool keepsProgress) {
  Data now;
  Milestones claimable;
  bool hasFinished = false;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsTooLate()) return;
    const Data before = CurrentData();
    const StreakTournamentRaceData* local = RaceOf(before);
    if (local && data.Race && local->CycleId != data.Race->CycleId) local = nullptr;
    if (!isAuthoritative && data.CurrentCycleInfo) data.CurrentCycleInfo->Timing.reset();
    if (!local || !data.Race) lastClaimableMilestone_ = 0;  // another race
    if (data.Race) {
      if (local && keepsProgress) KeepProgress(*local, *data.Race);
      if (claimedRaceCycleId_ && data.Race->CycleId > *claimedRaceCycleId_) claimedRaceCycleId_.reset();
      claimable = CollectNewlyClaimableMilestones(*data.Race, local ? local->Progress : 0);
    }
    hasFinished = before && before->Status == Running && data.Status == Finished;
    if (hasFinished) hasFinishedBefore_ = false;
    Set(std::move(data));
    if (isAuthoritative) {
      cache_->LastSyncTrustedAtUtcByContainerId[containerId_] = needs_->trustedTime->TrustedUtcNow();
    }
    now = CurrentData();
  }
  caches_->RequestFlush<StreakTournamentDataCache>();
  OnDataUpdated.Raise(now);
  if (hasFinished) OnRaceFinished.Raise(now);
  for (const StreakTournamentMilestone& milestone : claimable) OnPersonalMilestoneClaimable.Raise(milestone);
  for (const StreakTournamentMilestone& milestone : claimable) {
    NakamaAnalyticsTracker::Send("qb_streak_tournament_step_reached",
                                 KelEventContext::Build(StreakTournamentEvents::StepReached(MomentOf(now), milestone)));
  }
  if (hasFinished) ReportEnd(now);
}

void StreakTournamentContainerHandler::EmitPendingRaceFinishedIfNeeded() {
  Data data;
  {
    const std::lock_guard lock(cache_->Content());
    data = CurrentData();
    if (!hasFinishedBefore_ || !data || data->Status != Finished) return;
    hasFinishedBefore_ = false;
  }
  OnRaceFinished.Raise(data);
  if (!needs_->featureInstanceOf(containerId_).empty()) ReportEnd(data);  // else at a later start
}

// Once for each race, also when it is bound again after a restart.
void StreakTournamentContainerHandler::ReportEnd(const Data& data) {
  const StreakTournamentRaceData* race = RaceOf(data);
  if (!race) return;
  {
    const std::lock_guard lock(cache_->Content());
    const auto [ended, isFirst] = cache_->EndedCycleIdByContainerId.try_emplace(containerId_, race->CycleId);
    if (!isFirst && std::exchange(ended->second, race->CycleId) == race->CycleId) return;
  }
  caches_->RequestFlush<StreakTournamentDataCache>();
  NakamaAnalyticsTracker::Send("qb_streak_tournament_ended",
                               KelEventContext::Build(StreakTournamentEvents::Ended(MomentOf(data))));
}

StreakTournamentEvents::Moment StreakTournamentContainerHandler::MomentOf(const Data& data) const {
  StreakTournamentEvents::Moment moment{.data = data,
                                        .featureInstanceId = needs_->featureInstanceOf(containerId_),
                                        .localUserId = needs_->localUserId(),
                                        .syncedAt = {},
                                        .now = needs_->trustedTime->TrustedUtcNow()};
  const std::lock_guard lock(cache_->Content());
  const auto found = cache_->LastSyncTrustedAtUtcByContainerId.find(containerId_);
  if (found != cache_->LastSyncTrustedAtUtcByContainerId.end()) moment.syncedAt = found->second;
  return moment;
}

void StreakTournamentContainerHandler::Shutdown() {
  ForgetData();
  OnDataUpdated.RemoveAll();
  OnSyncCompleted.RemoveAll();
  OnRaceFinished.RemoveAll();
  OnPersonalMilestoneClaimable.RemoveAll();
}

// ---- with the lock of the cache held ----

StreakTournamentContainerHandler::Milestones StreakTournamentContainerHandler::CollectNewlyClaimableMilestones(
    const StreakTournamentRaceData& race, int previousProgress) {
  Milestones claimable;
  lastClaimableMilestone_ = std::max(lastClaimableMilestone_, race.LastClaimedMilestoneNum);
  for (const StreakTournamentMilestone& milestone : race.Milestones) {
    const bool isReached = previousProgress < milestone.RequiredProgress && milestone.RequiredProgress <= race.Progress;
    if (!isReached || milestone.MilestoneNum <= lastClaimableMilestone_) continue;
    lastClaimableMilestone_ = milestone.MilestoneNum;
    claimable.push_back(milestone);
  }
  return claimable;
}

}  // namespace server
