/*
 * Holds one container's quest data in the shared cache and merges the server's answers into it. A
 * sync copies the local run into a request, and a stale status then drops that run before the
 * answer's data is installed. The change count taken with the request shows whether the game has
 * altered the run meanwhile. Data, cooldown and the reported step are changed together under the
 * cache's lock, while flushes, analytics and events wait until it is released.
 */
#include "server/liveops/lavaquest/LavaQuestContainerHandler.h"

#include "base/Letters.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {
using enum LavaQuestRunState;

// The pointer leads into the given data, so the caller must keep that shared pointer for as long
// as it uses the run.
static const LavaQuestRun* RunOf(const ILavaQuestContainer::Data& data) {
  return data && data->Run ? &*data->Run : nullptr;
}

// The base is built before the members, so it reads needs before the pointer is moved into needs_.
// cooldown_ uses needs_ and must stay declared after it.
LavaQuestContainerHandler::LavaQuestContainerHandler(std::string containerId,
                                                     std::shared_ptr<const LavaQuestNeeds> needs,
                                                     std::shared_ptr<LiveOpsCaches> caches)
    : LiveOpsContainerHandler(LavaQuestLog(), std::move(containerId), std::move(caches),
                              base::Given(needs, "needs")->trustedTime),
      needs_(std::move(needs)),
      cooldown_(containerId_, cache_, needs_->trustedTime, moments_) {
  base::Given(needs_->client, "client");
  base::Given(needs_->trustedTime, "trustedTimeService");
  delayBeforeAttempt_ = needs_->delayBeforeAttempt;
  // A run already stored on the device counts as a change, just as if the game had set it.
  if (RunOf(CurrentData())) NoteChange();
}

void LavaQuestContainerHandler::SetCurrentData(LavaQuestData data) {
  {
    // One lock spans the comparison, the write and the change count, so an answer being installed
    // sees all of them or none.
    const std::lock_guard lock(cache_->Content());
    if (IsOver()) return;
    const Data before = CurrentData();
    // Must come before Set, which moves the new data away.
    if (LavaQuestCooldown::IsNewLoss(RunOf(before), data)) cooldown_.NoteLoss();
    Set(std::move(data));
    NoteChange();
  }
  caches_->RequestCacheFlush<LavaQuestDataCache>();
}

// ---- syncing ----

base::FreeTask<LavaQuestContainerHandler::Result> LavaQuestContainerHandler::SyncAsync(base::CancellationToken token) {
  const bool isOnlineReady = !needs_->isOnlineReady || needs_->isOnlineReady();
  if (const auto reason = ReasonNotToAsk(token, isOnlineReady)) co_return WithoutAnswer(*reason);
  LavaQuestRpcTrace::Log("SyncAsync ContainerId=" + containerId_);
  // The count is read before the run. A change between the two reads then still looks unsent and
  // is sent once more; in the reverse order it could be marked as told without having been sent.
  Question question{.changes = Changes(), .pushed = BuildLocalRunSnapshot()};
  // Captures a copy of the run, so the request matches question.pushed even if the game changes
  // the run during the call.
  const auto ask = [this, pushed = question.pushed](base::CancellationToken stop) {
    return needs_->client->SyncAsync(containerId_, pushed, stop);
  };
  const auto answer = co_await AskAsync<LavaQuestClientSyncResult>(ask, question.number, token);
  if (answer.IsFailure()) co_return WithoutAnswer(answer.GetError());
  // Passes the count from before the request. If it was 4 and the game has since made it 5, only
  // change 4 is noted as told.
  NoteTold(question.changes);
  ApplyClientSyncResult(answer.Value(), question);
  // Returns what is stored now, which can be the local run if the answer was rejected as older.
  if (const Data current = CurrentData()) co_return LavaQuestSyncResult::FromServer(current);
  co_return sdk::Error(LavaQuestError::RequestFailed,
                       "Sync for container '" + containerId_ + "' completed without a usable snapshot.");
}

LavaQuestContainerHandler::Run LavaQuestContainerHandler::BuildLocalRunSnapshot() const {
  const Data data = CurrentData();
  const LavaQuestRun* run = RunOf(data);
  if (!run) return {};
  std::int64_t updatedAt = needs_->trustedTime->Timestamp();
  // A lost run carries the moment of its loss instead of the present time: lost at 1000 and synced
  // at 1600, it sends 1000. The lock is needed because LostAt reads the cache's maps.
  if (run->State == Lost) {
    const std::lock_guard lock(cache_->Content());
    if (const auto lostAt = cooldown_.LostAt()) updatedAt = lostAt->UnixSeconds();
  }
  return LavaQuestLocalRunSnapshot{run->RunId, run->CurrentStep, run->ResurrectCount, updatedAt, run->State};
}

// ---- applying the server's answer ----

void LavaQuestContainerHandler::ApplyClientSyncResult(const LavaQuestClientSyncResult& answer,
                                                      const Question& question) {
  const bool isOk = answer.Status == LavaQuestSyncStatus::Ok;
  // Must precede Install, which takes a local run that is still there after a stale status as
  // newer than the one sent.
  if (!isOk) DropLocalRunIfOver(answer.Status, question);
  if (answer.Data) Install(*answer.Data, isOk, question);
}

void LavaQuestContainerHandler::DropLocalRunIfOver(LavaQuestSyncStatus status, const Question& question) {
  {
    const std::lock_guard lock(cache_->Content());
    const Data data = CurrentData();
    // The late check comes first, so an outdated answer neither drops nor logs anything.
    // IsLocalRunOver also returns true without a run, hence the last condition.
    if (IsTooLate(question.number) || !IsLocalRunOver(RunOf(data), status, question.pushed) || !RunOf(data)) return;
    // Works on a copy because data that was handed out must not change. Info and the other fields
    // are kept.
    LavaQuestData without = *data;
    without.Run.reset();
    Set(std::move(without));
    cooldown_.Clear();
  }
  caches_->RequestCacheFlush<LavaQuestDataCache>();
}

// Derives the survivors from the step: with {100, 60, 30}, step 1 gives 60 and step 3 gives 0.
// Without a list the server's own number stays.
static void RefreshSurvivors(LavaQuestRun& run) {
  if (run.SurvivorsPerStep.empty()) return;
  const bool isOnCurve = run.CurrentStep >= 0 && run.CurrentStep < static_cast<int>(run.SurvivorsPerStep.size());
  run.CurrentSurvivors = isOnCurve ? run.SurvivorsPerStep[static_cast<std::size_t>(run.CurrentStep)] : 0;
}

// Tells whether the earlier step can be reported as finished: its run is gone, replaced, further
// on or lost. A win on the same step does not count.
static bool IsStepOver(const LavaQuestRun& before, const std::optional<LavaQuestRun>& now) {
  return !now || now->RunId != before.RunId || now->CurrentStep != before.CurrentStep || now->State == Lost;
}

void LavaQuestContainerHandler::Install(LavaQuestData data, bool isAuthoritative, const Question& question) {
  const auto held = caches_->Hold();
  Data before, now, withStep;
  int stepLevels = 0;
  {
    const std::lock_guard lock(cache_->Content());
    if (IsTooLate(question.number)) return;
    // Also keeps the old run alive, since local points into it and is used after Set has replaced
    // the data.
    before = CurrentData();
    const LavaQuestRun* local = RunOf(before);
    // May alter data.Run. If it returns false, the whole answer is discarded, including Info and
    // the cooldown.
    if (local && !Reconcile(*local, data.Run, isAuthoritative, question.changes)) return;
    if (!isAuthoritative && data.Info) data.Info->CurrentCycleTiming.reset();
    if (data.Run) RefreshSurvivors(*data.Run);
    Set(std::move(data));
    now = CurrentData();
    // A stale answer leaves the time of the last sync and the cooldown as they are.
    if (isAuthoritative) {
      moments_.Note(cache_->LastSyncTrustedAtUtcByContainerId);
      cooldown_.Follow(local, *now);
    }
    // Without the server's list the feature instance is unknown. The step then waits until it is listed or over.
    withStep = IsListed ? now : local && IsStepOver(*local, now->Run) ? before : nullptr;
    // Marks the step as reported while the lock is held, so two syncs cannot both report it. If
    // sending fails below, this step is not tried again.
    if (withStep) stepLevels = TakeNewStepLevels(*withStep);
  }
  TryOrLog("qb_lava_quest_step_reached emission failed; continuing with flush and OnDataUpdated.", [&] {
    if (stepLevels > 0) ReportStep(*withStep, stepLevels);
  });
  TryOrLog("Lava Quest cache flush scheduling failed after applying server data; continuing with OnDataUpdated.",
           [&] { caches_->RequestCacheFlush<LavaQuestDataCache>(); });
  // Raised without the lock held and before the run's own events, so subscribers to the data hear
  // of the answer first.
  OnDataUpdated.RaiseThrough(now);
  if (now->Run && !IsNextPlayerHere()) RaiseTransition(RunOf(before), *now->Run);
}

// Needs trackers and a run; TakeNewStepLevels returns 0 without them, and then this is not called.
void LavaQuestContainerHandler::ReportStep(const LavaQuestData& data, int totalLevels) const {
  const std::string instance = needs_->featureInstanceOf ? needs_->featureInstanceOf(containerId_) : "";
  needs_->trackers->NotifyLiveOpsStepReachedLavaQuest(LavaQuestStepReachedPayloadBuilder::CreateEvent(
      &data, &*data.Run, base::IsBlank(instance) ? "" : instance, "lava_quest", "lava_quest", totalLevels));
}

// Raises at most one event. Without an earlier run the state counts as Unspecified, so a run first
// seen as Won raises nothing.
void LavaQuestContainerHandler::RaiseTransition(const LavaQuestRun* before, const LavaQuestRun& now) const {
  const LavaQuestRunState was = before ? before->State : Unspecified;
  if (now.State == Active && was != Active) OnRunStarted.RaiseThrough(now);
  // Active on both sides with a count going from 0 to 1 means that the loss and the revival both
  // happened between two states known here.
  if (now.State == Active && was == Active && now.ResurrectCount > before->ResurrectCount) {
    OnRunResurrected.RaiseThrough(now);
  }
  if (was == Active && now.State == Won) OnRunWon.RaiseThrough(now);
  if (was == Active && now.State == Lost) OnRunLost.RaiseThrough(now);
  if (was == Won && now.State == Claimed) OnRewardClaimed.RaiseThrough(now);
}

// Each event is cleared by name, so one added to ILavaQuestContainer must be added here too.
void LavaQuestContainerHandler::Shutdown() {
  ForgetData();
  OnDataUpdated.RemoveAll();
  OnRunStarted.RemoveAll();
  OnRunWon.RemoveAll();
  OnRunLost.RemoveAll();
  OnRunResurrected.RemoveAll();
  OnRewardClaimed.RemoveAll();
}

// ---- called with the cache's lock held ----

// Returns true if the server no longer knows the run that was sent, and the game has neither started a newer run nor
// revived it since.
bool LavaQuestContainerHandler::IsLocalRunOver(const LavaQuestRun* run, LavaQuestSyncStatus status,
                                               const Run& pushed) const {
  const bool isNewer = run && pushed && pushed->RunId < run->RunId;
  // Example: run 7 was sent as Lost and is Active by now, so the stale status concerns its state
  // before the revival.
  const bool isRevived =
      run && pushed && pushed->RunId == run->RunId && run->State == Active && pushed->RunStatus == Lost;
  if (isNewer || isRevived) {
    LavaQuestLog().Info("Sync returned {} for '{}': keeping local run (advanced past pushed RunId={} / {}).",
                        base::NameOf(status), containerId_, pushed->RunId, base::NameOf(pushed->RunStatus));
    return false;
  }
  LavaQuestLog().Info("Sync returned {} for '{}': dropping local run, awaiting re-Start.", base::NameOf(status),
                      containerId_);
  return true;
}

// Merges the local run into the answer. Returns false if the local run is newer than the answer. A claimed reward stays
// claimed.
bool LavaQuestContainerHandler::Reconcile(const LavaQuestRun& local, std::optional<LavaQuestRun>& run,
                                          bool isAuthoritative, int changes) const {
  if (run && run->RunId < local.RunId) {
    LavaQuestLog().Warn(
        "ApplyServerSnapshot on '{}': ignoring stale snapshot RunId={} ({}) — local RunId={} ({}) is newer.",
        containerId_, run->RunId, base::NameOf(run->State), local.RunId, base::NameOf(local.State));
    return false;
  }
  // A higher id from the server wins at once, even if the game has changed the old run since the
  // request.
  if (run && run->RunId > local.RunId) return true;
  if (run && local.State == Active && run->State == Lost) {
    LavaQuestLog().Warn(
        "ApplyServerSnapshot on '{}': ignoring same-RunId Lost snapshot RunId={} — local run is Active (likely "
        "Resurrect vs in-flight Sync).",
        containerId_, run->RunId);
    return false;
  }
  // A run that still exists after a stale answer is newer than the one sent to the server.
  if (changes != Changes() || (!run && !isAuthoritative)) {
    LavaQuestLog().Info(
        "ApplyServerSnapshot on '{}': run {} has changed since the request; the next sync sends the change.",
        containerId_, local.RunId);
    return false;
  }
  // Both the state and the flag record the claim, so they are set together.
  if (run && local.State == Claimed && run->State == Won) {
    run->State = Claimed;
    run->Claimed = true;
  }
  // An Ok answer without a run also gets here if nothing has changed, and the local run is then
  // removed.
  return true;
}

int LavaQuestContainerHandler::TakeNewStepLevels(const LavaQuestData& data) {
  // A known length rearms both warnings, so they can appear again if it goes missing later.
  if (data.Info && data.Info->TotalLevels > 0) hasWarnedOfInferredLength_ = hasWarnedOfNoLength_ = false;
  if (!needs_->trackers || !data.Run) return 0;
  const LavaQuestRun& run = *data.Run;
  if (run.State != Active && run.State != Won && run.State != Claimed) return 0;
  const int totalLevels = ResolveEffectiveTotalLevels(data);
  // A run can stand one past the last step: with 5 levels, CurrentStep 5 is reported as 4. An
  // unknown length of 0 gives -1, and nothing is reported.
  const int step = std::min(run.CurrentStep, totalLevels - 1);
  if (step < 0) return 0;
  // A new entry has no run id and step -1, so step 0 of a first run is still reported.
  LavaQuestAnalyticsEmitState& reported = cache_->AnalyticsEmitStateByContainerId[containerId_];
  if (reported.StepReachedRunId == run.RunId && reported.StepReachedLiveOpsStep >= step) return 0;
  reported = {run.RunId, step};
  return totalLevels;
}

int LavaQuestContainerHandler::ResolveEffectiveTotalLevels(const LavaQuestData& data) {
  if (data.Info && data.Info->TotalLevels > 0) return data.Info->TotalLevels;
  const int steps = static_cast<int>(data.Run->SurvivorsPerStep.size());
  if (steps > 0) {
    // The flag is set only once the step reaches the inferred length: with 5 entries, step 4 stays
    // silent and step 5 warns once.
    if (data.Run->CurrentStep < steps || std::exchange(hasWarnedOfInferredLength_, true)) return steps;
    LavaQuestLog().Warn(
        "Container '{}': Info.TotalLevels is 0; inferring quest length {} from SurvivorsPerStep.Count to complete the "
        "run locally.",
        containerId_, steps);
  } else if (!std::exchange(hasWarnedOfNoLength_, true)) {
    LavaQuestLog().Warn(
        "Container '{}': Info.TotalLevels is 0 and SurvivorsPerStep is empty; the quest cannot complete locally until "
        "Sync provides authoritative metadata.",
        containerId_);
  }
  return steps;
}

}  // namespace server
