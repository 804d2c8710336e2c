#include "server/storage/sync/StorageConflictResolution.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using enum StorageConflictClassification;
using enum ConflictResolution;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

void StorageConflictResolution::Hold(const std::string& key, const std::string& reason) {
  if (!core_.held.Hold(key)) return;
  Log().Warn(
      "The server's legacy row for {} does not deserialize in this build ({}): both copies are kept, the row on the "
      "server and this device's copy unsent, until a build reads the row.",
      key, reason);
}

FreeTask<std::optional<StorageConflictResolution::Case>> StorageConflictResolution::ExamineAsync(
    StorageObjectDefinition definition, SyncedStorageObject row, Occasion occasion, Token token) {
  const std::string& key = definition.Key;
  Case one{.definition = definition, .row = row};
  one.local = co_await applier_.FindReadableAsync(definition, token);
  try {
    one.remote = SyncedStorageSerializer::Deserialize(definition.Type, row.Data);
  } catch (const base::InvalidData& error) {
    one.unreadable = error.what();
  }
  if (!one.remote) {
    // A local copy created while the row was held does not know the row, and must not replace it.
    const bool isStillHeld = one.local && core_.held.Contains(key) && !StorageAncestorHash::HasAgreed(*one.local);
    if (isStillHeld || StorageHeldRows::MustHold(row.Sequence, one.local)) co_return one;
    Log().Warn("Cannot pre-deserialize payload for conflict gathering on {}; deferring to resilient merge. Error: {}",
               key, one.unreadable);
    co_await applier_.ApplyRemoteChangeAsync(definition, row, "", token);
    core_.held.Release(key);
    co_return std::nullopt;
  }
  if (!one.local) {
    if (const StorageObjectRef untouched = core_.cache.Find(definition.Type)) {
      one.localHash = StorageAncestorHash::Compute(*untouched);
      core_.tracker.NotifyConflictAutoResolved(key, "UntouchedDefault", occasion.retryIndex);
    }
    co_return one;
  }
  one.remote->SetSequence(row.Sequence);
  Classify(one, occasion);
  co_return one;
}

// Returns whether the local copy is newer than the server's row: because of changes that were not uploaded, or because
// the server was restored from a backup.
bool StorageConflictResolution::IsRowOlder(const Case& one, ConflictSource source) {
  const bool isBelow = source != ConflictSource::Flush && one.row.Sequence < one.local->Sequence();
  // A copy of an earlier release has no agreed version: only its sequence number counts.
  if (!StorageAncestorHash::HasAgreed(*one.local)) return isBelow && one.row.Sequence > 0;
  // If the contents differ, the local number alone does not tell the age: a device that stopped halfway may have a
  // higher number than newer content.
  const bool isNews = one.classification == AncestorFastForward || one.classification == RealConflict;
  return isNews ? one.row.Sequence < StorageAncestorHash::AgreedSequence(*one.local) : isBelow;
}

void StorageConflictResolution::Classify(Case& one, const Occasion& occasion) {
  const std::string& key = one.definition.Key;
  std::string remoteHash;
  const std::string ownWriteHash = core_.inDoubt.MatchOwnWrite(key, *one.remote, &remoteHash);
  {
    const std::lock_guard lock(one.local->Content());
    one.localHash = StorageAncestorHash::Compute(*one.local);
    one.classification = StorageConflictClassifier::Classify(*one.local, *one.remote, ownWriteHash, remoteHash);
  }
  const bool isOlder = IsRowOlder(one, occasion.source);
  const bool isOwn = StorageConflictClassifier::IsOwnLateCommit(ownWriteHash, one.classification);
  // A flush always reports this, since the server has refused its write.
  if (!isOlder || occasion.source == ConflictSource::Flush) {
    core_.tracker.NotifyConflictClassified(key, one.classification, occasion.retryIndex, isOwn);
  }
  if (isOlder) {
    if (decider_.GuardPrefersRemote(*one.local, *one.remote, key)) {
      Log().Warn("IStorageWriteGuard refused pushing local {} over the older server row; adopting the server row.",
                 key);
      one.classification = Unknown;  // applied without asking the resolver
    } else {
      // The player keeps the visible state: the local copy stays, and is uploaded at the end.
      Log().Info("Remote object for {} is older than local (Remote: {}, Local: {}). Ignoring remote.", key,
                 one.row.Sequence, one.local->Sequence());
      one.classification = RemoteUnchangedSinceAncestor;
      one.decision = UseLocal;
    }
    return;  // the resolver is not asked
  }
  if (one.classification == ContentIdentical || one.classification == RemoteUnchangedSinceAncestor) {
    one.decision = UseLocal;
    core_.tracker.NotifyConflictAutoResolved(key, isOwn ? "OwnLateCommit" : base::NameOf(one.classification),
                                             occasion.retryIndex);
  }
}

FreeTask<> StorageConflictResolution::SettleAsync(ServerRows rows, Occasion occasion, Token token) {
  constexpr int mostMerges = 3;  // a limit, since the game may change the object again and again
  const std::shared_ptr<void> applying = applier_.ReportAdoptedAtEnd();
  const ServerRows all = rows;
  for (int times = 1; !rows.empty(); ++times) {
    rows = co_await SettleOnceAsync(std::move(rows), all, occasion, times >= mostMerges, token);
  }
}

void StorageConflictResolution::Offer(const Case& one, ConflictSource source, IConflictResolver::Conflicts& offered) {
  const bool isAutomatic = one.classification == AncestorFastForward;
  if (!isAutomatic && one.classification != RealConflict) return;
  const bool isFirst = !isAutomatic && source != ConflictSource::Flush;
  const auto place = isFirst ? std::ranges::find_if(offered, &ConflictInfo::IsAutoResolved) : offered.end();
  const std::optional automatic = AutoResolveCase::AncestorFastForward;
  offered.insert(place, ConflictInfo{.Key = one.definition.Key,
                                     .LocalObject = one.local,
                                     .RemoteObject = one.remote,
                                     .LocalSequence = one.local->Sequence(),
                                     .RemoteSequence = one.row.Sequence,
                                     .RemoteUpdatedAtUnix = one.row.UpdatedAtUnix,
                                     .AutoResolveCase = isAutomatic ? automatic : std::nullopt,
                                     .Source = source});
}

FreeTask<ServerRows> StorageConflictResolution::SettleOnceAsync(ServerRows rows, ServerRows all, Occasion occasion,
                                                                bool isLastMerge, Token token) {
  Cases cases = co_await ExamineAllAsync(std::move(rows), occasion, token);
  IConflictResolver::Conflicts offered;
  for (const Case& one : cases) Offer(one, occasion.source, offered);
  const auto decisions = co_await decider_.DecideAsync(offered, std::move(all), occasion.retryIndex, token);
  for (Case& one : cases) {
    const auto decision = decisions.find(one.definition.Key);
    if (decision != decisions.end()) one.decision = decision->second;
    // In the last round the merged copy is applied despite new local changes.
    if (isLastMerge && one.classification == RealConflict) one.localHash.clear();
  }
  co_return co_await CarryOutAllAsync(std::move(cases), std::move(offered), occasion, token);
}

FreeTask<StorageConflictResolution::Cases> StorageConflictResolution::ExamineAllAsync(ServerRows rows,
                                                                                      Occasion occasion, Token token) {
  Cases cases;
  for (const auto& [key, row] : rows) {
    const StorageObjectDefinition* definition = core_.types.Find(key);
    if (!definition) {
      Log().Info("Skipping conflict resolution for unknown key {}", key);
      Log().Info("Skipping remote apply for unknown key {}", key);
      continue;
    }
    if (definition->LocalOnly) {
      Log().Info("Skipping conflict resolution for LocalOnly key {}", key);
      Log().Info("Skipping remote apply for LocalOnly key {}", key);
      continue;
    }
    if (row.Data.empty()) {
      co_await applier_.PassEmptyRowAsync(*definition, row.Sequence, token);
      continue;
    }
    const auto examining = co_await base::Settled(ExamineAsync(*definition, row, occasion, token));
    if (examining.Failure()) {
      if (MustPass(examining.Failure())) std::rethrow_exception(examining.Failure());
      Log().Exception(examining.Failure(), "Error preparing conflict for " + key);
      continue;
    }
    const std::optional<Case> one = examining.Result();
    if (!one) continue;
    if (!one->unreadable.empty()) {
      // If this throws, the synchronization ends: otherwise the next start would overwrite the row.
      Hold(key, one->unreadable);
      continue;
    }
    cases.push_back(*one);
  }
  co_return cases;
}

FreeTask<ServerRows> StorageConflictResolution::CarryOutAllAsync(Cases cases, IConflictResolver::Conflicts offered,
                                                                 Occasion occasion, Token token) {
  ServerRows changed;
  IConflictResolutionObserver::Resolutions carriedOut;
  std::exception_ptr unsaved;  // the first failure to write a file
  for (const Case& one : cases) {
    const std::string& key = one.definition.Key;
    const auto carrying = co_await base::Settled(CarryOutAsync(one, occasion, token));
    if (MustPass(carrying.Failure())) std::rethrow_exception(carrying.Failure());
    if (carrying.HasSucceeded() && carrying.Result()) {
      core_.held.Release(key);
      carriedOut[key] = one.decision.Resolution;
      continue;
    }
    if (carrying.Failure()) {
      if (!unsaved) unsaved = carrying.Failure();
      continue;
    }
    changed[key] = one.row;
    if (one.decision.MergedObject) {
      Log().Info("{} changed during the merge; merging again.", key);
      continue;
    }
    Log().Info(
        "Fast-forward classification for {} went stale; preserving local content instead of force-applying remote.",
        key);
  }
  Announce(std::move(offered), carriedOut);
  if (unsaved) std::rethrow_exception(unsaved);
  co_return changed;
}

void StorageConflictResolution::Announce(IConflictResolver::Conflicts offered,
                                         const IConflictResolutionObserver::Resolutions& carriedOut) {
  std::erase_if(offered, [&](const ConflictInfo& one) { return !carriedOut.contains(one.Key); });
  if (offered.empty()) return;
  IConflictResolutionObserver::Resolutions resolutions;
  for (const ConflictInfo& one : offered) resolutions[one.Key] = carriedOut.at(one.Key);
  core_.notices.Enqueue(std::move(offered), std::move(resolutions), !core_.isSynced, core_.syncAttempt);
}

FreeTask<bool> StorageConflictResolution::CarryOutAsync(Case one, Occasion occasion, Token token) {
  if (one.local && one.decision.Resolution != UseRemote) {
    co_return co_await KeepLocalAsync(one, occasion, token);
  }
  // An automatic decision is made again if the player has changed the object in the meantime.
  const std::string onlyWhile = one.classification == RealConflict ? "" : one.localHash;
  const bool isTaken = co_await applier_.ApplyRemoteChangeAsync(one.definition, one.row, onlyWhile, token);
  co_return isTaken || onlyWhile.empty();
}

FreeTask<bool> StorageConflictResolution::KeepLocalAsync(Case one, Occasion occasion, Token token) {
  // A synchronization may skip numbers. After the server was restored from a backup, a local copy keeps its higher
  // number, so that it does not look older than the copies of other devices.
  std::int64_t next = one.row.Sequence + 1;
  const bool isSync = occasion.source == ConflictSource::Sync;
  if (isSync) next = std::max(next, one.local->Sequence());
  const std::string onlyWhile = one.decision.MergedObject ? one.localHash : "";
  const auto keeping = co_await base::Settled(applier_.ApplyLocalWithRemoteSequenceAsync(
      one.definition, one.local, one.row, next, one.decision.MergedObject, onlyWhile, token));
  const bool isUnwritten = keeping.Failure() && !MustPass(keeping.Failure());
  if (isUnwritten && one.classification == RemoteUnchangedSinceAncestor) {
    Log().Warn(
        "Failed to apply local-with-remote-sequence for remote-unchanged key {}; local content is unaffected, sequence "
        "bookkeeping will retry on the next flush/sync.",
        one.definition.Key);
  }
  // If the content is unchanged, it can be uploaded even though the new sequence number could not be written: one
  // failed file must not block the other objects. This is not done for content that only the memory has: after a kill,
  // the older file would look newer than the upload.
  const bool isAsItWas = one.decision.Resolution == UseLocal;
  const bool canBeSent = isUnwritten && isAsItWas && occasion.isAllSent;
  if (canBeSent && co_await applier_.IsInFileAsync(one.definition, one.local, token)) co_return true;
  const bool isKept = keeping.Result();
  const bool isSame = one.classification == ContentIdentical && StorageAncestorHash::LocalUnchanged(*one.local);
  if (isSame && isSync) applier_.ReportAdopted(one.definition.Type);
  co_return isKept;
}

FreeTask<> StorageConflictResolution::HoldLegacyRowsAsync(ServerRows rows, Token token) {
  for (const auto& [key, row] : rows) {
    const StorageObjectDefinition* definition = core_.types.FindSynced(key);
    if (!definition || row.Data.empty()) continue;
    const StorageObjectRef local = co_await applier_.FindReadableAsync(*definition, token);
    if (!StorageHeldRows::MustHold(row.Sequence, local)) continue;
    try {
      SyncedStorageSerializer::Deserialize(definition->Type, row.Data);
    } catch (const base::InvalidData& error) {
      Hold(key, error.what());
      continue;
    }
    if (StorageHeldRows::LocalNeverSawIt(row.Sequence, local) && core_.held.Hold(key)) {
      Log().Info("The server's legacy row for {} is held again after a lost hold record, until this sync compares it.",
                 key);
    }
  }
}

}  // namespace server
