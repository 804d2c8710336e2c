#include "server/storage/sync/StorageConflictDecider.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::CancellationToken;
using base::SharedTask;
using enum ConflictResolution;
ENUM_NAMES(ConflictResolution, UseLocal, UseRemote, UseMerged)
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

SharedTask<StorageConflictDecider::Decisions> StorageConflictDecider::DecideAsync(Conflicts conflicts, int retryIndex,
                                                                                  CancellationToken token) {
  Decisions decisions;
  if (conflicts.empty()) co_return decisions;
  Decisions answers = co_await AskAsync(conflicts, token).Anywhere();
  for (const ConflictInfo& conflict : conflicts) {
    const auto answer = answers.find(conflict.Key);
    ConflictDecision decision;
    if (answer != answers.end() && IsUsable(conflict, answer->second)) decision = answer->second;
    Guard(conflict, decision);
    Report(conflict, decision.Resolution, retryIndex);
    decisions[conflict.Key] = decision;
  }
  co_return decisions;
}

SharedTask<StorageConflictDecider::Decisions> StorageConflictDecider::AskAsync(Conflicts conflicts,
                                                                               CancellationToken token) {
  const base::CancellationSource stop({token});
  const int limitMs = core_.settings.conflictResolverTimeoutMs;
  const bool isReal = !std::ranges::all_of(conflicts, &ConflictInfo::IsAutoResolved);
  std::exception_ptr failure;
  try {
    const std::shared_ptr<IConflictResolver> resolver = core_.Resolver();
    const SharedTask<Decisions> asking = resolver->Resolve(std::move(conflicts), stop.Token());
    asking.WhenEnded([resolver] {});  // which may be longer than anybody waits
    co_await base::FirstOf({asking, base::Delay(limitMs > 0 ? limitMs : -1, stop.Token())}).Anywhere();
    token.ThrowIfCancelled();
    const bool hasAnswered = asking.HasEnded();
    stop.Cancel();
    if (hasAnswered) co_return asking.Result();
    Log().Warn(
        "IConflictResolver did not answer within {} ms; keeping the automatic decisions (real conflicts take "
        "UseRemote).",
        limitMs);
    co_return {};
  } catch (...) {
    failure = std::current_exception();
  }
  if (isReal || MustPass(failure)) std::rethrow_exception(failure);
  Log().Warn("IConflictResolver failed on auto-resolved conflicts; keeping the automatic decisions. {}",
             base::MessageOf(failure));
  co_return {};
}

// A merged object is copied, so that it does not change afterwards.
bool StorageConflictDecider::IsUsable(const ConflictInfo& conflict, ConflictDecision& decision) {
  if (decision.Resolution != UseMerged) {
    decision.MergedObject = nullptr;
    return decision.Resolution == UseLocal || decision.Resolution == UseRemote;
  }
  const StorageObjectRef merged = decision.MergedObject;
  if (!merged || merged->Type() != conflict.RemoteObject->Type()) {
    Log().Warn("Conflict resolver answered {} with a merged object of another class; answer ignored.", conflict.Key);
    return false;
  }
  decision.MergedObject =
      SyncedStorageSerializer::Deserialize(merged->Type(), SyncedStorageSerializer::Serialize(*merged).Remote);
  return true;
}

WriteGuardAnswer StorageConflictDecider::Ask(IStorageObject& incoming, IStorageObject& current,
                                             const std::string& key) const {
  using enum WriteGuardAnswer;
  try {
    return core_.Resolver()->AllowsOverwrite(incoming, current) ? Allowed : Refused;
  } catch (...) {
    Log().Warn("AllowsOverwrite threw on {}; the decision is kept, not moved. {}", key,
               base::MessageOf(std::current_exception()));
    return Threw;
  }
}

bool StorageConflictDecider::PrefersRemote(IStorageObject& local, IStorageObject& remote,
                                           const std::string& key) const {
  return Ask(local, remote, key) == WriteGuardAnswer::Refused && Ask(remote, local, key) == WriteGuardAnswer::Allowed;
}

void StorageConflictDecider::Guard(const ConflictInfo& conflict, ConflictDecision& decision) const {
  if (decision.Resolution == UseMerged) return;
  IStorageObject &local = *conflict.LocalObject, &remote = *conflict.RemoteObject;
  const bool takesRemote = decision.Resolution == UseRemote;
  IStorageObject &chosen = takesRemote ? remote : local, &other = takesRemote ? local : remote;
  if (Ask(chosen, other, conflict.Key) != WriteGuardAnswer::Refused) return;
  if (Ask(other, chosen, conflict.Key) != WriteGuardAnswer::Allowed) return;
  decision.Resolution = takesRemote ? UseLocal : UseRemote;
  Log().Warn("The write guard refused the other direction on {}; using {}.", conflict.Key,
             base::NameOf(decision.Resolution));
}

void StorageConflictDecider::Report(const ConflictInfo& conflict, ConflictResolution resolution, int retryIndex) const {
  constexpr const char* reason = "AncestorFastForward";
  if (!conflict.IsAutoResolved) {
    core_.tracker.ConflictResolved(conflict.Key, base::NameOf(resolution), retryIndex);
  } else if (resolution == UseRemote) {
    core_.tracker.ConflictAutoResolved(conflict.Key, reason, retryIndex);
  } else {
    core_.tracker.AutoResolveOverridden(conflict.Key, reason, base::NameOf(resolution), retryIndex);
  }
}

void StorageConflictDecider::Enqueue(Conflicts conflicts, Decisions decisions) {
  if (conflicts.empty()) return;
  const std::lock_guard lock(mutex_);
  notices_.push_back({std::move(conflicts), std::move(decisions)});
}
void StorageConflictDecider::Forget() {
  const std::lock_guard lock(mutex_);
  notices_.clear();
}

SharedTask<> StorageConflictDecider::DrainAsync() {
  while (core_.isSynced) {
    Notice notice;
    {
      const std::lock_guard lock(mutex_);
      if (isDraining_ || notices_.empty()) co_return;
      notice = std::move(notices_.front());
      notices_.pop_front();
      isDraining_ = true;
    }
    const std::shared_ptr<IConflictResolver> resolver = core_.Resolver();
    const SharedTask<> telling = resolver->OnConflictResolutionApplied(notice.conflicts, notice.decisions, {});
    co_await base::Settled(telling).Anywhere();
    if (telling.Failure()) Log().Exception(telling.Failure(), "IConflictResolutionObserver threw");
    const std::lock_guard lock(mutex_);
    isDraining_ = false;
  }
}

}  // namespace server
