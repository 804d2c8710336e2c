#include "server/liveops/streaktournament/StreakTournamentContainerHandler.h"

#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {
using enum StreakTournamentRaceStatus;

static const StreakTournamentRaceData* RaceOf(const IStreakTournamentContainer::Data& data) {
  return data && data->Race ? &*data->Race : nullptr;
}
static const StreakTournamentRaceData* SameRaceIn(const IStreakTournamentContainer::Data& before,
                                                  const StreakTournamentData& data) {
  const StreakTournamentRaceData* race = RaceOf(before);
  return race && data.Race && race->CycleId == data.Race->CycleId ? race : nullptr;
}

StreakTournamentContainerHandler::StreakTournamentContainerHandler(std::string containerId,
                                                                   std::shared_ptr<const StreakTournamentNeeds> needs,
                                                                   std::shared_ptr<LiveOpsCaches> caches)
    : LiveOpsContainerHandler(StreakTournamentLog(), std::move(containerId), std::move(caches),
                              base::Given(needs, "needs")->trustedTime),
      needs_(std::move(needs)) {
  base::Given(needs_->client, "client");
  base::Given(needs_->trustedTime, "trustedTimeService");
  base::Given(needs_->isOnlineReady, "isOnlineReady");
  delayBeforeAttempt_ = needs_->delayBeforeAttempt;
  const Data data = CurrentData();
  if (const auto* race = RaceOf(data)) lastClaimableMilestone_ = race->LastClaimedMilestoneNum;
  hasFinishedBefore_ = data && data->Status == Finished;
  isInitialized_ = RaceOf(data) != nullptr;
  if (isInitialized_) NoteChange();
}

// ---- syncing ----

base::FreeTask<StreakTournamentContainerHandler::Result> StreakTournamentContainerHandler::SyncAsync(
    base::CancellationToken token) {
  if (const auto reason = ReasonNotToAsk(token, needs_->isOnlineReady())) co_return WithoutAnswer(*reason);
  if (!needs_->connectivity || needs_->connectivity->CurrentState() == sdk::NetworkState::Connected) {
    co_return co_await ExecuteSyncAsync(true, token);
  }
  co_return Complete(StreakTournamentSyncResult::FromOnlineRequired(CurrentData()));
}

base::FreeTask<StreakTournamentContainerHandler::Result> StreakTournamentContainerHandler::ExecuteSyncAsync(
    bool mayBeginNextRace, base::CancellationToken token) {
  const int changes = Changes();
  const StreakTournamentSyncInput input = BuildSyncInput();
  const auto ask = [this, input](base::CancellationToken stop) { return needs_->client->SyncAsync(input, stop); };
  int question = 0;
  const auto answer = co_await AskAsync<StreakTournamentClientSyncResult>(ask, question, token);
  if (answer.IsFailure()) co_return WithoutAnswer(answer.GetError());
  NoteTold(changes);
  if (mayBeginNextRace && IsNextRaceDue(answer.Value(), question)) {
    co_return co_await ExecuteSyncAsync(false, token);
  }
  const Data data = ApplyClientSyncResult(answer.Value(), question, input);
  co_return Complete(StreakTournamentSyncResult::FromServer(answer.Value().Status, data));
}

StreakTournamentSyncResult StreakTournamentContainerHandler::Complete(StreakTournamentSyncResult result) const {
  const bool isCurrent = result.Data == CurrentData();  // false if the answer is about another race
  RaiseNext(OnSyncCompleted, "OnSyncCompleted subscriber threw; continuing.", result);
  if (isCurrent) result.Data = Latest(result.Data);
  return result;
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

// Returns whether the race of an earlier cycle is settled, so that the server must be asked for the next one.
bool StreakTournamentContainerHandler::IsNextRaceDue(const StreakTournamentClientSyncResult& answer, int question) {
  const auto& data = answer.Data;
  if (answer.Status != StreakTournamentSyncStatus::Ok || !data || !data->Race || data->Status != Finished) return false;
  if (!data->CurrentCycleInfo || data->CurrentCycleInfo->CycleId == data->Race->CycleId) return false;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsTooLate(question)) return false;
    // The settled race was announced already.
    if (std::exchange(claimedRaceCycleId_, data->Race->CycleId) == data->Race->CycleId) return true;
  }
  RaiseLogged(OnLeaderboardRewardClaimed, StreakTournamentLog(),
              "OnLeaderboardRewardClaimed subscriber threw; continuing.",
              std::make_shared<const StreakTournamentData>(*data));
  return true;
}

// ---- applying the server's answer ----

IStreakTournamentContainer::Data StreakTournamentContainerHandler::ApplyClientSyncResult(
    StreakTournamentClientSyncResult answer, int question, const StreakTournamentSyncInput& pushed) {
  using enum StreakTournamentSyncStatus;
  const bool isOfUse =
      answer.Data && (answer.Status != BlockedUnclaimed || (answer.Data->Race && answer.Data->Status == Finished));
  if (answer.Status < Ok || answer.Status > OnlineRequired) {
    StreakTournamentLog().Warn("Sync returned unhandled status {} for '{}'; leaving local graph unchanged.",
                               static_cast<int>(answer.Status), containerId_);
  } else if (answer.Status != OnlineRequired && isOfUse) {
    return Install(*std::move(answer.Data), question, answer.Status, pushed);
  } else if (answer.Status == StaleCycle) {
    DropLocalRaceProgress(question, pushed.CycleId);
  }
  return answer.Data ? std::make_shared<const StreakTournamentData>(*answer.Data) : CurrentData();
}

// Whether the game's race is the one that the server has called stale. False if the next race has begun in the
// meantime. `pushedCycleId` is 0 if no cycle was sent.
static bool IsStale(const IStreakTournamentContainer::Data& data, int pushedCycleId) {
  return RaceOf(data) && (pushedCycleId == 0 || data->Race->CycleId <= pushedCycleId);
}

void StreakTournamentContainerHandler::DropLocalRaceProgress(int question, int pushedCycleId) {
  const auto held = caches_->Hold();
  Data before, now;
  {
    const std::lock_guard lock(cache_->Content());
    before = CurrentData();
    if (IsTooLate(question) || !IsStale(before, pushedCycleId)) return;
    StreakTournamentData without = *before;
    without.Race->Progress = without.Race->CurrentMultiplierStep = without.Race->LastClaimedMilestoneNum = 0;
    lastClaimableMilestone_ = 0;
    Set(std::move(without));
    now = CurrentData();
  }
  caches_->RequestCacheFlush<StreakTournamentDataCache>();
  RaiseRaceChanges(before, now);
}

// `pushed` is what the request has sent.
static void KeepProgress(const StreakTournamentRaceData& local, const StreakTournamentSyncInput& pushed,
                         StreakTournamentRaceData& race) {
  race.LastClaimedMilestoneNum = std::max(race.LastClaimedMilestoneNum, local.LastClaimedMilestoneNum);
  race.Progress = std::max(race.Progress, local.Progress);
  // A streak that has broken since the request stays broken.
  const bool hasBroken = pushed.CycleId == local.CycleId && local.CurrentMultiplierStep < pushed.CurrentMultiplierStep;
  race.CurrentMultiplierStep =
      hasBroken ? local.CurrentMultiplierStep : std::max(race.CurrentMultiplierStep, local.CurrentMultiplierStep);
}

IStreakTournamentContainer::Data StreakTournamentContainerHandler::Install(StreakTournamentData data, int question,
                                                                           StreakTournamentSyncStatus status,
                                                                           const StreakTournamentSyncInput& pushed) {
  using enum StreakTournamentSyncStatus;
  const auto held = caches_->Hold();
  if (!IsListed && !SameRaceIn(CurrentData(), data)) ReportPending(true);  // the race is about to be replaced
  Data before, now;
  Milestones claimable;
  bool hasFinished = false;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsTooLate(question)) return InPlaceOfLate(std::move(data));
    before = CurrentData();
    const bool beginsAnew = status == StaleCycle && IsStale(before, pushed.CycleId);
    const StreakTournamentRaceData* local = beginsAnew ? nullptr : SameRaceIn(before, data);
    if (status == StaleCycle && data.CurrentCycleInfo) data.CurrentCycleInfo->Timing.reset();
    if (local && status != BlockedUnclaimed) KeepProgress(*local, pushed, *data.Race);
    if (claimedRaceCycleId_ && data.Race && data.Race->CycleId > *claimedRaceCycleId_) claimedRaceCycleId_.reset();
    claimable = CollectNewlyClaimableMilestones(local, data);
    hasFinished = before && before->Status == Running && data.Status == Finished;
    if (hasFinished) hasFinishedBefore_ = false;
    Set(std::move(data));
    if (status != StaleCycle) moments_.Note(cache_->LastSyncTrustedAtUtcByContainerId);
    now = CurrentData();
    isInitialized_ = true;
  }
  caches_->RequestCacheFlush<StreakTournamentDataCache>();
  RaiseLogged(OnDataUpdated, StreakTournamentLog(), "OnDataUpdated subscriber threw; continuing.", now);
  if (hasFinished) RaiseNext(OnRaceFinished, "OnRaceFinished subscriber threw; continuing.", now);
  Announce(before, now, claimable);
  if (hasFinished && !IsNextPlayerHere()) ReportEnd(now, IsListed);
  return Latest(now);
}

void StreakTournamentContainerHandler::Announce(const Data& before, const Data& now,
                                                const Milestones& claimable) const {
  for (const StreakTournamentMilestone& milestone : claimable) {
    RaiseNext(OnPersonalMilestoneClaimable, "OnPersonalMilestoneClaimable subscriber threw; continuing.", milestone);
  }
  RaiseRaceChanges(before, now);
  if (!IsNextPlayerHere()) ReportSteps(now, claimable, IsListed);
}

// Raises events only for changes within the same race.
void StreakTournamentContainerHandler::RaiseRaceChanges(const Data& before, const Data& now) const {
  const StreakTournamentRaceData *was = RaceOf(before), *is = RaceOf(now);
  if (!was || !is || was->CycleId != is->CycleId) return;
  if (is->Progress != was->Progress) {
    RaiseNext(OnProgressChanged, "OnProgressChanged subscriber threw; continuing.", now);
  }
  for (const StreakTournamentMilestone& one : is->Milestones) {
    const bool isNew = one.MilestoneNum > was->LastClaimedMilestoneNum;
    if (!isNew || one.MilestoneNum > is->LastClaimedMilestoneNum) continue;
    RaiseNext(OnPersonalMilestoneClaimed, "OnPersonalMilestoneClaimed subscriber threw; continuing.", one);
  }
  if (is->CurrentMultiplierStep > was->CurrentMultiplierStep) {
    RaiseNext(OnStreakMultiplierAdvanced, "OnStreakMultiplierAdvanced subscriber threw; continuing.",
              is->CurrentMultiplierStep);
  } else if (is->CurrentMultiplierStep < was->CurrentMultiplierStep) {
    RaiseNext(OnStreakBroken, "OnStreakBroken subscriber threw; continuing.");
  }
}

void StreakTournamentContainerHandler::SetCurrentData(StreakTournamentData data) {
  const auto held = caches_->Hold();
  Data before, now;
  Milestones claimable;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsOver()) return;
    before = CurrentData();
    claimable = CollectNewlyClaimableMilestones(SameRaceIn(before, data), data);
    Set(std::move(data));
    NoteChange();
    now = CurrentData();
    isInitialized_ = true;
  }
  caches_->RequestCacheFlush<StreakTournamentDataCache>();
  Announce(before, now, claimable);
}

void StreakTournamentContainerHandler::EmitPendingRaceFinishedIfNeeded() {
  const auto held = caches_->Hold();
  Data data;
  bool hasFinished = false;
  {
    const std::lock_guard lock(cache_->Content());
    data = CurrentData();
    hasFinished = hasFinishedBefore_ && data && data->Status == Finished;
    if (hasFinished) hasFinishedBefore_ = false;
  }
  if (hasFinished) RaiseNext(OnRaceFinished, "OnRaceFinished subscriber threw; continuing.", data);
  ReportPending();
}

// ---- analytics ----

// Analytics events wait until the server has listed the container, since the feature instance is unknown before.
void StreakTournamentContainerHandler::ReportPending(bool isSent) {
  const Data data = CurrentData();
  if (!data || IsNextPlayerHere()) return;
  ReportSteps(data, {}, isSent);
  if (data->Status == Finished) ReportEnd(data, isSent);
}

void StreakTournamentContainerHandler::ReportSteps(const Data& data, const Milestones& reached, bool isSent) const {
  const StreakTournamentRaceData* race = RaceOf(data);
  if (!race || !needs_->trackers || !needs_->featureInstanceOf) return;
  std::vector<int> steps;
  {
    const std::lock_guard lock(cache_->Content());
    std::vector<int>& untold = cache_->UntoldMilestonesByContainerId[containerId_];
    for (const StreakTournamentMilestone& milestone : reached) untold.push_back(milestone.MilestoneNum);
    if (isSent) steps.swap(untold);
  }
  if (!reached.empty() || !steps.empty()) caches_->RequestCacheFlush<StreakTournamentDataCache>();
  for (const int step : steps) {
    const auto milestone = std::ranges::find(race->Milestones, step, &StreakTournamentMilestone::MilestoneNum);
    if (milestone == race->Milestones.end()) continue;
    TryOrLog("qb_streak_tournament_step_reached emission failed; continuing.", [&] {
      needs_->trackers->NotifyStepReached(
          StreakTournamentLiveOpsGameplayPayloadBuilder::CreateStepReachedEvent(MomentOf(data), *milestone));
    });
  }
}

// Reports the end once for each race, even if the race is bound again after a restart.
void StreakTournamentContainerHandler::ReportEnd(const Data& data, bool isSent) {
  const StreakTournamentRaceData* race = RaceOf(data);
  if (!race || !needs_->trackers || !needs_->featureInstanceOf || !isSent) return;
  {
    const std::lock_guard lock(cache_->Content());
    const auto [ended, isFirst] = cache_->EndedCycleIdByContainerId.try_emplace(containerId_, race->CycleId);
    if (!isFirst && std::exchange(ended->second, race->CycleId) == race->CycleId) return;
  }
  caches_->RequestCacheFlush<StreakTournamentDataCache>();
  TryOrLog("qb_streak_tournament_ended emission failed; continuing.", [&] {
    needs_->trackers->NotifyEnded(StreakTournamentLiveOpsGameplayPayloadBuilder::CreateEndedEvent(MomentOf(data)));
  });
}

StreakTournamentLiveOpsGameplayPayloadBuilder::Moment StreakTournamentContainerHandler::MomentOf(
    const Data& data) const {
  return {.data = data,
          .featureInstanceId = needs_->featureInstanceOf(containerId_),
          .localUserId = needs_->localUserId ? needs_->localUserId() : "",
          .syncAnchorUtc = SyncAnchorUtc(),
          .secondsUntilCycleEnd = ComputeTimeUntilCycleEndOrZero()};
}

std::optional<base::Date> StreakTournamentContainerHandler::SyncAnchorUtc() const {
  const std::lock_guard lock(cache_->Content());
  const auto found = cache_->LastSyncTrustedAtUtcByContainerId.find(containerId_);
  const bool isKnown = found != cache_->LastSyncTrustedAtUtcByContainerId.end() && found->second != base::Date();
  return isKnown ? std::optional(found->second) : std::nullopt;
}

double StreakTournamentContainerHandler::ComputeTimeUntilCycleEndOrZero() const {
  const Data data = CurrentData();
  const auto anchor = SyncAnchorUtc();
  if (!anchor || !data || !data->CurrentCycleInfo || !data->CurrentCycleInfo->Timing) return 0;
  const base::Date end = anchor->AddSeconds(-double(data->CurrentCycleInfo->Timing->EndDeltaSeconds));
  return std::max(end.SecondsSince(needs_->trustedTime->TrustedUtcNow()), 0.0);
}

void StreakTournamentContainerHandler::Shutdown() {
  ForgetData();
  isInitialized_ = false;
  OnProgressChanged.RemoveAll();
  OnPersonalMilestoneClaimed.RemoveAll();
  OnStreakMultiplierAdvanced.RemoveAll();
  OnStreakBroken.RemoveAll();
  OnLeaderboardRewardClaimed.RemoveAll();
  OnDataUpdated.RemoveAll();
  OnSyncCompleted.RemoveAll();
  OnRaceFinished.RemoveAll();
  OnPersonalMilestoneClaimable.RemoveAll();
}

// ---- called with the cache's lock held ----

StreakTournamentContainerHandler::Milestones StreakTournamentContainerHandler::CollectNewlyClaimableMilestones(
    const StreakTournamentRaceData* local, const StreakTournamentData& data) {
  Milestones claimable;
  if (!local) {  // a different race
    lastClaimableMilestone_ = 0;
    cache_->UntoldMilestonesByContainerId.erase(containerId_);
  }
  if (!data.Race) return claimable;
  const StreakTournamentRaceData& race = *data.Race;
  const int previousProgress = local ? local->Progress : 0;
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
