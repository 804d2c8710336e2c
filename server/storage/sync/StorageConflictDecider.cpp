#include "server/storage/sync/StorageConflictDecider.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageConflictSnapshot.h"

namespace server {
using base::CancellationToken;
using base::FreeTask;
using base::SharedTask;
using enum ConflictResolution;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

// ---- the game's resolver ----

void StorageConflictDecider::ResetLogOnce() {
  const std::lock_guard lock(mutex_);
  loggedFailures_.clear();
}
bool StorageConflictDecider::IsNews(const std::string& failure) {
  const std::lock_guard lock(mutex_);
  return loggedFailures_.insert(failure).second;
}

FreeTask<StorageConflictDecider::Answers> StorageConflictDecider::AskResolverAsync(Conflicts conflicts, ServerRows rows,
                                                                                   CancellationToken token) {
  const bool isReal = !std::ranges::all_of(conflicts, &ConflictInfo::IsAutoResolved);
  std::shared_ptr<IConflictResolver> resolver;
  try {
    resolver = core_.Resolver();
  } catch (...) {
    const std::exception_ptr failure = std::current_exception();
    if (isReal || MustPass(failure)) throw;
    if (IsNews("unavailable")) {
      Log().Warn("Conflict resolver unavailable; keeping the automatic decisions. {}", base::MessageOf(failure));
    }
  }
  if (!resolver) co_return std::nullopt;

  const auto readLocal = [this](StorageObjectDefinition definition, CancellationToken stop) {
    return ReadLocalForSnapshotAsync(std::move(definition), std::move(stop));
  };
  const auto snapshot = std::make_shared<StorageConflictSnapshot>(core_.types, std::move(rows), readLocal, conflicts);
  const SharedTask<Answers> asking = WaitForAnswersAsync(resolver, std::move(conflicts), snapshot, token);
  co_await core_.early.SettledAsync(asking, token);
  co_await snapshot->CloseAsync();
  const std::exception_ptr failure = asking.Failure();
  if (!failure) co_return asking.Result();
  if (isReal || MustPass(failure)) std::rethrow_exception(failure);
  if (const std::string type = base::TypeNameOf(failure); IsNews(type)) {
    Log().Warn(
        "IConflictResolver failed on auto-resolved conflicts; keeping the automatic decisions. Further {} failures "
        "this session are not logged. {}",
        type, base::Describe(failure));
  }
  co_return std::nullopt;
}

FreeTask<StorageObjectRef> StorageConflictDecider::ReadLocalForSnapshotAsync(StorageObjectDefinition definition,
                                                                             CancellationToken token) {
  const StorageObjectRef copy = co_await applier_.FindReadableAsync(definition, token);
  co_return copy ? copy : core_.cache.Find(definition.Type);
}

FreeTask<StorageConflictDecider::Answers> StorageConflictDecider::WaitForAnswersAsync(
    std::shared_ptr<IConflictResolver> resolver, Conflicts conflicts, std::shared_ptr<IConflictSnapshot> snapshot,
    CancellationToken token) {
  const base::CancellationSource stop, waiting({stop.Token()});
  const auto cancel = [stop] { CancelLogged(stop, Log(), "IConflictResolver cancellation callback threw"); };
  // A sign-out may cancel the token, and must not be stopped by an exception.
  const auto linked = token.OnCancelled(cancel);
  const int limitMs = core_.settings.conflictResolverTimeoutMs;
  const SharedTask<Decisions> asking =  // may take longer than the caller waits
      sdk::InvokeAsync([=, until = stop.Token()] { return resolver->Resolve(conflicts, snapshot, until); });
  co_await base::FirstOf({asking, base::Delay(limitMs > 0 ? limitMs : -1, waiting.Token())});
  token.ThrowIfCancelled();
  if (asking.HasEnded()) {
    waiting.Cancel();  // does not cancel work that the game has started with its answer
    co_return asking.Result();
  }
  cancel();
  if (!IsNews("late")) co_return std::nullopt;
  Log().Warn(
      "IConflictResolver did not answer within {} ms; keeping the automatic decisions (real conflicts take UseRemote).",
      limitMs);
  co_return std::nullopt;
}

// ---- the decisions ----

FreeTask<StorageConflictDecider::Decisions> StorageConflictDecider::DecideAsync(Conflicts conflicts, ServerRows rows,
                                                                                int retryIndex,
                                                                                CancellationToken token) {
  Decisions decisions;
  if (conflicts.empty()) co_return decisions;
  const Answers answers = co_await AskResolverAsync(conflicts, std::move(rows), token);
  for (const ConflictInfo& conflict : conflicts) {
    ConflictDecision decision = Choose(conflict, answers);
    ApplyWriteGuard(conflict, decision);
    decisions[conflict.Key] = decision;
  }
  IgnoreMisplacedAborts(conflicts, decisions);
  for (const ConflictInfo& conflict : conflicts) {
    Report(conflict, decisions[conflict.Key].Resolution, retryIndex);
  }
  co_return decisions;
}

static const std::type_info& ClassOf(const IStorageObject& object) { return typeid(object); }

// Copies a merged object, so that later changes do not affect the decision. If the game has merged into the device's
// own copy, that object is used as it is, including later changes by the player.
static bool TryCopyMerged(const ConflictInfo& conflict, ConflictDecision& decision) {
  const StorageObjectRef known = conflict.LocalObject ? conflict.LocalObject : conflict.RemoteObject;
  const StorageObjectRef merged = decision.MergedObject;
  // An object of a derived class has members that would be lost.
  if (!merged || !known || ClassOf(*merged) != ClassOf(*known)) {
    Log().Warn("Conflict resolver answered {} with {}; a merged object must be a {} instance. Answer ignored.",
               conflict.Key, decision.ToString(), known ? base::TypeName(ClassOf(*known)) : "registered type");
    return false;
  }
  try {
    const StorageObjectRef copy =
        SyncedStorageSerializer::Deserialize(merged->Type(), SyncedStorageSerializer::Serialize(*merged).Remote);
    decision.MergedObject = merged == conflict.LocalObject ? nullptr : copy;
    return true;
  } catch (...) {
    const std::exception_ptr failure = std::current_exception();
    if (MustPass(failure)) throw;
    Log().Warn(
        "Conflict resolver answered {} with a merged object that cannot be serialized; answer ignored. Error: {}",
        conflict.Key, base::MessageOf(failure));
    return false;
  }
}

static bool TryGetUsable(const ConflictInfo& conflict, ConflictDecision& decision) {
  if (!decision.IsSet()) {
    Log().Warn("Conflict resolver answered {} with an unset ConflictDecision (default); answer ignored.", conflict.Key);
    return false;
  }
  if (decision.Resolution == UseMerged) return TryCopyMerged(conflict, decision);
  if (decision.Resolution != UseLocal && decision.Resolution != UseRemote) {
    Log().Warn("Conflict resolver answered {} with {}, outside ConflictResolution; answer ignored.", conflict.Key,
               decision.ToString());
    return false;
  }
  decision.MergedObject = nullptr;
  return true;
}

ConflictDecision StorageConflictDecider::Choose(const ConflictInfo& conflict, const Answers& answers) {
  if (!answers) return UseRemote;
  if (const auto answer = answers->find(conflict.Key); answer != answers->end()) {
    ConflictDecision decision = answer->second;
    if (TryGetUsable(conflict, decision)) return decision;
  }
  if (!conflict.IsAutoResolved()) {
    Log().Warn("Conflict resolver gave no answer for the real conflict on {}; using the server copy.", conflict.Key);
  }
  return UseRemote;
}

void StorageConflictDecider::IgnoreMisplacedAborts(const Conflicts& conflicts, Decisions& decisions) {
  std::vector<std::string> misplaced;
  for (const ConflictInfo& conflict : conflicts) {
    bool& aborts = decisions[conflict.Key].AbortsDelete;
    if (!aborts) continue;
    if (conflict.Source == ConflictSource::Delete && conflict.IsPendingDelete) {
      Log().Warn("Conflict resolver aborts the pending delete of {}; it will stop once the sync completes.",
                 conflict.Key);
      continue;
    }
    aborts = false;
    misplaced.push_back(conflict.Key);
  }
  if (misplaced.empty()) return;
  Log().Warn(
      "Conflict resolver tagged AbortingDelete on {}; ignored, it counts only on the conflict of the key being deleted "
      "(ConflictInfo.IsPendingDelete).",
      base::Joined(misplaced));
}

void StorageConflictDecider::Report(const ConflictInfo& conflict, ConflictResolution resolution, int retryIndex) const {
  if (!conflict.IsAutoResolved()) {
    return core_.tracker.NotifyConflictResolved(conflict.Key, resolution, retryIndex);
  }
  const std::string reason = base::NameOf(StorageConflictClassification::AncestorFastForward);
  if (resolution == UseRemote) {
    core_.tracker.NotifyConflictAutoResolved(conflict.Key, reason, retryIndex);
  } else {
    core_.tracker.NotifyAutoResolveOverridden(conflict.Key, reason, resolution, retryIndex);
  }
}

// ---- the write guard ----

std::shared_ptr<IStorageWriteGuard> StorageConflictDecider::TryGetWriteGuard() {
  try {
    return std::dynamic_pointer_cast<IStorageWriteGuard>(core_.Resolver());
  } catch (...) {
    if (MustPass(std::current_exception())) throw;
    return nullptr;
  }
}

WriteGuardAnswer StorageConflictDecider::Ask(IStorageObject& incoming, IStorageObject& current,
                                             const std::string& key) {
  using enum WriteGuardAnswer;
  const std::shared_ptr<IStorageWriteGuard> guard = TryGetWriteGuard();
  if (!guard) return Allowed;
  try {
    return guard->AllowsOverwrite(incoming, current) ? Allowed : Refused;
  } catch (...) {
    const std::exception_ptr failure = std::current_exception();
    const std::string message = "IStorageWriteGuard threw on " + key + "; the decision is kept, not moved.";
    if (IsNews("write guard " + key)) {
      Log().Warn("{} Later failures of this key this session are logged at Debug. {}", message,
                 base::Describe(failure));
    } else {
      Log().Debug("{} {}: {}", message, base::TypeNameOf(failure), base::MessageOf(failure));
    }
    return Threw;
  }
}

bool StorageConflictDecider::GuardPrefersRemote(IStorageObject& local, IStorageObject& remote, const std::string& key) {
  return Ask(local, remote, key) == WriteGuardAnswer::Refused && Ask(remote, local, key) == WriteGuardAnswer::Allowed;
}

void StorageConflictDecider::ApplyWriteGuard(const ConflictInfo& conflict, ConflictDecision& decision) {
  if (decision.Resolution == UseMerged || !conflict.LocalObject || !conflict.RemoteObject) return;
  IStorageObject &local = *conflict.LocalObject, &remote = *conflict.RemoteObject;
  const ConflictResolution refused = decision.Resolution;
  IStorageObject &chosen = refused == UseRemote ? remote : local, &other = refused == UseRemote ? local : remote;
  if (Ask(chosen, other, conflict.Key) != WriteGuardAnswer::Refused) return;
  if (Ask(other, chosen, conflict.Key) != WriteGuardAnswer::Allowed) return;
  decision.Resolution = refused == UseRemote ? UseLocal : UseRemote;
  Log().Warn("IStorageWriteGuard refused {} on {}; using {}.", base::NameOf(refused), conflict.Key,
             base::NameOf(decision.Resolution));
}

}  // namespace server
