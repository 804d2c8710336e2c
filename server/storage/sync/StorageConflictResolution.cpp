#include "server/storage/sync/StorageConflictResolution.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"

namespace server {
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

SharedTask<std::optional<StorageConflictResolution::Case>> StorageConflictResolution::ExamineAsync(
    StorageObjectDefinition definition, SyncedStorageObject row, Occasion occasion, Token token) {
  const std::string& key = definition.Key;
  Case one{.definition = definition, .row = row};
  one.local = co_await applier_.FindReadableAsync(definition, token).Anywhere();
  try {
    one.remote = SyncedStorageSerializer::Deserialize(definition.Type, row.Data);
  } catch (const base::InvalidData& error) {
    one.unreadable = error.what();
  }
  if (!one.remote) {
    // What the device has made since the row was held has begun beside it, and does not replace it either.
    const bool isStillHeld = one.local && core_.held.Contains(key) && !StorageAncestorHash::HasAgreed(*one.local);
    if (isStillHeld || StorageHeldRows::MustHold(row.Sequence, one.local)) co_return one;
    Log().Warn("Cannot pre-deserialize payload for conflict gathering on {}; deferring to resilient merge. Error: {}",
               key, one.unreadable);
    co_await applier_.ApplyRemoteChangeAsync(definition, row, "", token).Anywhere();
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

// The device is ahead of the server's row by what it has not sent yet, or the server came back from a backup.
bool StorageConflictResolution::IsRowOlder(const Case& one, ConflictSource source) {
  const bool isBelow = source != ConflictSource::Flush && one.row.Sequence < one.local->Sequence();
  // A copy of an earlier release knows no agreement, and has only its number.
  if (!StorageAncestorHash::HasAgreed(*one.local)) return isBelow && one.row.Sequence > 0;
  // Numbers alone say nothing about the age of news: a device that gave up half-way may be ahead of newer content.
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
  if (!isOlder || occasion.source == ConflictSource::Flush) {  // the server has refused a write for it
    core_.tracker.NotifyConflictClassified(key, one.classification, occasion.retryIndex, isOwn);
  }
  if (isOlder) {
    if (decider_.GuardPrefersRemote(*one.local, *one.remote, key)) {
      Log().Warn("IStorageWriteGuard refused pushing local {} over the older server row; adopting the server row.",
                 key);
      one.classification = Unknown;  // taken without a question
    } else {
      // The player loses nothing that he sees: the copy here stays, and is sent at the end.
      Log().Info("Remote object for {} is older than local (Remote: {}, Local: {}). Ignoring remote.", key,
                 one.row.Sequence, one.local->Sequence());
      one.classification = RemoteUnchangedSinceAncestor;
      one.decision = UseLocal;
    }
    return;  // nobody is asked
  }
  if (one.classification == ContentIdentical || one.classification == RemoteUnchangedSinceAncestor) {
    one.decision = UseLocal;
    core_.tracker.NotifyConflictAutoResolved(key, isOwn ? "OwnLateCommit" : base::NameOf(one.classification),
                                             occasion.retryIndex);
  }
}

SharedTask<> StorageConflictResolution::SettleAsync(ServerRows rows, Occasion occasion, Token token) {
  constexpr int mostMerges = 3;  // a game may change its object all the time
  const std::shared_ptr<void> applying = applier_.ReportAdoptedAtEnd();
  const ServerRows all = rows;
  for (int times = 1; !rows.empty(); ++times) {
    rows = co_await SettleOnceAsync(std::move(rows), all, occasion, times >= mostMerges, token).Anywhere();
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

SharedTask<ServerRows> StorageConflictResolution::SettleOnceAsync(ServerRows rows, ServerRows all, Occasion occasion,
                                                                  bool isLastMerge, Token token) {
  Cases cases = co_await ExamineAllAsync(std::move(rows), occasion, token).Anywhere();
  IConflictResolver::Conflicts offered;
  for (const Case& one : cases) Offer(one, occasion.source, offered);
  const auto decisions = co_await decider_.DecideAsync(offered, std::move(all), occasion.retryIndex, token).Anywhere();
  for (Case& one : cases) {
    const auto decision = decisions.find(one.definition.Key);
    if (decision != decisions.end()) one.decision = decision->second;
    // Then the merged copy is taken whatever has changed meanwhile.
    if (isLastMerge && one.classification == RealConflict) one.localHash.clear();
  }
  co_return co_await CarryOutAllAsync(std::move(cases), std::move(offered), occasion, token).Anywhere();
}

SharedTask<StorageConflictResolution::Cases> StorageConflictResolution::ExamineAllAsync(ServerRows rows,
                                                                                        Occasion occasion,
                                                                                        Token token) {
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
      co_await applier_.PassEmptyRowAsync(*definition, row.Sequence, token).Anywhere();
      continue;
    }
    const auto examining = ExamineAsync(*definition, row, occasion, token);
    co_await base::Settled(examining).Anywhere();
    if (examining.Failure()) {
      if (MustPass(examining.Failure())) std::rethrow_exception(examining.Failure());
      Log().Exception(examining.Failure(), "Error preparing conflict for " + key);
      continue;
    }
    const std::optional<Case> one = examining.Result();
    if (!one) continue;
    if (!one->unreadable.empty()) {
      Hold(key, one->unreadable);  // a failure ends the synchronization: the next start would overwrite the row
      continue;
    }
    cases.push_back(*one);
  }
  co_return cases;
}

SharedTask<ServerRows> StorageConflictResolution::CarryOutAllAsync(Cases cases, IConflictResolver::Conflicts offered,
                                                                   Occasion occasion, Token token) {
  ServerRows changed;
  IConflictResolutionObserver::Resolutions carriedOut;
  std::exception_ptr unsaved;  // of the first one whose file could not be written
  for (const Case& one : cases) {
    const std::string& key = one.definition.Key;
    const SharedTask<bool> carrying = CarryOutAsync(one, occasion, token);
    co_await base::Settled(carrying).Anywhere();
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
      Log().Info("{} has changed while it was merged; it is merged again.", key);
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

SharedTask<bool> StorageConflictResolution::CarryOutAsync(Case one, Occasion occasion, Token token) {
  if (one.local && one.decision.Resolution != UseRemote) {
    co_return co_await KeepLocalAsync(one, occasion, token).Anywhere();
  }
  // What is taken without a question becomes one when the player has changed something meanwhile.
  const std::string onlyWhile = one.classification == RealConflict ? "" : one.localHash;
  const bool isTaken = co_await applier_.ApplyRemoteChangeAsync(one.definition, one.row, onlyWhile, token).Anywhere();
  co_return isTaken || onlyWhile.empty();
}

SharedTask<bool> StorageConflictResolution::KeepLocalAsync(Case one, Occasion occasion, Token token) {
  // A synchronization may skip numbers. What survives a server that came back from a backup keeps its own, so that it
  // is not older there than the copies of other devices.
  std::int64_t next = one.row.Sequence + 1;
  const bool isSync = occasion.source == ConflictSource::Sync;
  if (isSync) next = std::max(next, one.local->Sequence());
  const std::string onlyWhile = one.decision.MergedObject ? one.localHash : "";
  const SharedTask<bool> keeping = applier_.ApplyLocalWithRemoteSequenceAsync(
      one.definition, one.local, one.row, next, one.decision.MergedObject, onlyWhile, token);
  co_await base::Settled(keeping).Anywhere();
  const bool isUnwritten = keeping.Failure() && !MustPass(keeping.Failure());
  if (isUnwritten && one.classification == RemoteUnchangedSinceAncestor) {
    Log().Warn(
        "Failed to apply local-with-remote-sequence for remote-unchanged key {}; local content is unaffected, sequence "
        "bookkeeping will retry on the next flush/sync.",
        one.definition.Key);
  }
  // The copy is as it was, and the server gets it all the same: one file that cannot be written keeps no other from it.
  // But not what only the memory has: after a kill, the older file would pass for newer than what was sent.
  const bool isAsItWas = one.decision.Resolution == UseLocal;
  const bool canBeSent = isUnwritten && isAsItWas && occasion.isAllSent;
  if (canBeSent && co_await applier_.IsInFileAsync(one.definition, one.local, token).Anywhere()) co_return true;
  const bool isKept = keeping.Result();
  const bool isSame = one.classification == ContentIdentical && StorageAncestorHash::LocalUnchanged(*one.local);
  if (isSame && isSync) applier_.ReportAdopted(one.definition.Type);
  co_return isKept;
}

SharedTask<> StorageConflictResolution::HoldLegacyRowsAsync(ServerRows rows, Token token) {
  for (const auto& [key, row] : rows) {
    const StorageObjectDefinition* definition = core_.types.FindSynced(key);
    if (!definition || row.Data.empty()) continue;
    const StorageObjectRef local = co_await applier_.FindReadableAsync(*definition, token).Anywhere();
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
