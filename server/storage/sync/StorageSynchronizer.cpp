#include "server/storage/sync/StorageSynchronizer.h"

#include <algorithm>

#include "base/Time.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageRemoteFailures.h"
#include "server/storage/sync/StorageRetryPause.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<> StorageSynchronizer::SynchronizeInternalAsync(StorageAccount account, Token token) {
  if (core_.types.KeyScope().empty()) co_return;
  const auto run = co_await base::Settled(RunAsync(account, token));
  const std::exception_ptr error = run.Failure();
  if (!error) co_return;
  if (!MustPass(error)) {
    StorageRemoteFailures::Log(error, "Synchronization failed", token);
    if (!TransientNetworkFailure::IsOffline(error)) {
      core_.tracker.NotifyCriticalError("SynchronizationFailed", base::MessageOf(error), base::Describe(error), true);
    }
  }
  std::rethrow_exception(error);
}

FreeTask<> StorageSynchronizer::RunAsync(StorageAccount account, Token token) {
  const Turn turn = co_await WaitForTurnAsync(account, token);
  const SynchronizeResult& result = turn.result;
  std::shared_ptr<void> applying = applier_.ReportAdoptedAtEnd();
  applier_.ExpectOverrides(result.ServerOverrides);
  // Only a new master receives all rows.
  const bool isNewMaster = result.Status == SynchronizeStatus::DeviceBecomingMaster;
  if (!isNewMaster) {
    ReleaseHeldKeysOutsideScope();
    co_await RebuildLostHoldsAsync(account, token);
  }
  if (result.Status == SynchronizeStatus::AlreadyMaster) {
    co_await CompareHeldRowsAsync(account, token);
    co_await CompareNumbersAsync(result.Metadata, account, token);
    ReportWaits(turn);
    co_return;
  }
  ServerRows rows = result.Objects, overridden;
  if (!isNewMaster) {
    rows = co_await FetchMissingRowsAsync(result.Metadata, account, token);
    overridden = co_await FetchOverriddenRowsAsync(result, rows, account, token);
  }
  overridden.insert(rows.begin(), rows.end());
  core_.held.ReleaseThoseWithoutRowIn(rows);
  co_await resolution_.SettleAsync(rows, {.isAllSent = true}, token);
  core_.held.MarkRecordRebuilt();
  co_await ApplyOverridesAsync(result.ServerOverrides, std::move(overridden), account, token);
  applying.reset();
  ReportWaits(turn);
  co_await completion_.CompleteSynchronizationAsync(result.ServerOverrides, std::move(rows), account, token);
}

// ---- becoming the master ----

// Uses the server's clock if it is known, since the device's clock may be wrong.
static double SecondsUntil(std::int64_t unixSeconds) {
  const auto trusted = sdk::MorvikTevlaServices::TryGet<sdk::ITrustedTimeService>();
  const bool isKnown = trusted && trusted->Trusted();
  return base::Date::FromUnixSeconds(unixSeconds)
      .SecondsSince(isKnown ? trusted->TrustedUtcNow() : base::Date::UtcNow());
}

FreeTask<StorageSynchronizer::Turn> StorageSynchronizer::WaitForTurnAsync(StorageAccount account, Token token) {
  constexpr std::int64_t shortestMs = 1000, longestMs = 60000;
  Turn turn;
  while (true) {
    turn.result = co_await SynchronizeRpcWithRetryAsync(account, token);
    if (turn.result.Status != SynchronizeStatus::OtherDeviceSyncing) co_return turn;
    const std::optional<ActiveSyncData>& other = turn.result.ActiveSyncData;
    if (!other) throw base::InvalidOperation("No active sync data returned from server");
    if (turn.waits >= core_.settings.maxSyncWaitRetries) {
      throw base::InvalidOperation(
          base::Format("Aborting synchronization after {} OtherDeviceSyncing waits (limit {}); another device held the "
                       "sync lock too long",
                       turn.waits, core_.settings.maxSyncWaitRetries));
    }
    const auto leftMs = static_cast<std::int64_t>(SecondsUntil(other->DeadlineUnix) * 1000);
    const std::int64_t waitMs = std::clamp(leftMs, shortestMs, longestMs);
    co_await core_.early.SettledAsync(base::Delay(waitMs, token), token);
    token.ThrowIfCancelled();
    ++turn.waits;
    turn.waitedMs += static_cast<int>(waitMs);
    turn.waitedFor = other->SyncingInstallationId;
  }
}

void StorageSynchronizer::ReportWaits(const Turn& turn) const {
  if (turn.waits > 0) core_.tracker.NotifySyncWaitCompleted(turn.waitedFor, turn.waits, turn.waitedMs);
}

FreeTask<SynchronizeResult> StorageSynchronizer::SynchronizeRpcWithRetryAsync(StorageAccount account, Token token) {
  const int longestMs = core_.settings.syncRetryMaxDelayMs;
  sdk::BackOff backOff(core_.settings.maxSyncRetries, core_.settings.syncRetryBaseDelayMs, longestMs);
  while (true) {
    const SharedTask<SynchronizeResult> asking =
        core_.ClientFor(account).SynchronizeAsync(core_.InstallationId(), core_.types.KeyScope(), token);
    co_await core_.early.SettledAsync(asking, token);
    const std::exception_ptr error = asking.Failure();
    if (!error) co_return asking.Result();
    if (MustPass(error) || RpcFailure::IsInvalidArgument(error)) std::rethrow_exception(error);
    const int pauseMs = backOff.NextDelayMs();
    if (pauseMs < 0) {
      if (backOff.RetryCount() > 0) {
        StorageRemoteFailures::WarnUnlessOffline(
            error, base::Format("Maximum sync retry attempts ({}) reached, giving up", backOff.MaxRetries()));
      }
      std::rethrow_exception(error);
    }
    StorageRemoteFailures::WarnUnlessOffline(
        error, base::Format("Sync RPC failed: {}. Retrying (attempt {}/{}) after {}ms back-off", base::MessageOf(error),
                            backOff.RetryCount(), backOff.MaxRetries(), pauseMs));
    co_await PauseForRetryAsync(core_, pauseMs, longestMs, "Sync retry waiting on connectivity", token);
  }
}

// ---- reading the server's rows ----

bool StorageSynchronizer::IsBehind(const std::string& key, IStorageObject& local, std::int64_t number) {
  const bool isNews = StorageAncestorHash::HasAgreed(local) && number > StorageAncestorHash::AgreedSequence(local);
  return isNews && !core_.inDoubt.Contains(key);
}

FreeTask<bool> StorageSynchronizer::HasLocalCopyAsync(StorageObjectDefinition definition, std::int64_t number,
                                                      Token token) {
  const std::string& key = definition.Key;
  const auto finding = co_await base::Settled(applier_.ReadCopyAsync(definition, token));
  if (MustPass(finding.Failure())) std::rethrow_exception(finding.Failure());
  if (finding.Failure()) {
    Log().Warn("Local file for {} is unreadable; fetching its server row instead. Error: {}", key,
               base::MessageOf(finding.Failure()));
    co_return false;
  }
  if (const StorageObjectRef local = finding.Result()) {
    co_return StorageAncestorHash::KnowsServer(*local) && !IsBehind(key, *local, number);
  }
  if (core_.files.Exists(key)) {
    Log().Warn("Local file for {} deserializes to nothing; fetching its server row instead.", key);
  }
  co_return false;
}

FreeTask<ServerRows> StorageSynchronizer::FetchMissingRowsAsync(Metadata rows, StorageAccount account, Token token) {
  std::set<std::string> missing = core_.held.Snapshot();
  for (const auto& [key, metadata] : rows) {
    const StorageObjectDefinition* definition = core_.types.FindSynced(key);
    if (!definition || missing.contains(key)) continue;
    if (!co_await HasLocalCopyAsync(*definition, metadata.Sequence, token)) missing.insert(key);
  }
  if (missing.empty()) co_return {};
  ServerRows fetched = co_await core_.FetchRowsAsync({missing.begin(), missing.end()}, account, token);
  for (const std::string& key : missing) {
    if (rows.contains(key) && !fetched.contains(key)) {
      Log().Warn("Server listed {} but returned no row for it; CompleteSync drops it.", key);
    }
  }
  co_return fetched;
}

// Returns the row with the overridden members reset to the local copy's values; null if it cannot be read.
static StorageObjectRef BeforeWish(IStorageObject& local, const SyncedStorageObject& row, const std::string& wish) {
  using Serializer = SyncedStorageSerializer;
  const auto wished = base::JsonMembers(wish);
  std::string former;
  for (const auto& [name, value] : base::JsonMembers(Serializer::Serialize(local).Remote)) {
    if (std::ranges::none_of(wished, [&](const auto& member) { return member.first == name; })) continue;
    former += (former.empty() ? "{" : ",") + base::JsonOf(name) + ":" + value;
  }
  if (former.empty() || row.Data.empty()) return nullptr;
  try {
    const StorageObjectRef now = Serializer::Deserialize(local.Type(), row.Data);
    const StorageObjectRef before = Serializer::DeserializeAndMerge(*now, former + "}");
    before->SetSequence(row.Sequence);
    return before;
  } catch (const base::InvalidData&) {
    return nullptr;
  }
}

// Whether the row equals `before`, with or without the override. It does not if another device has applied a later
// override.
static bool IsCarriedOutOrNot(const SyncedStorageObject& row, IStorageObject& before, const std::string& wish) {
  using Serializer = SyncedStorageSerializer;
  const std::string now = StorageAncestorHash::Compute(*Serializer::Deserialize(before.Type(), row.Data));
  if (now == StorageAncestorHash::Compute(before)) return true;
  return now == StorageAncestorHash::Compute(*Serializer::DeserializeAndMerge(before, wish));
}

// Apart from the override, the row must equal the agreed version, or an own upload without an answer.
bool StorageSynchronizer::HasOnlyWish(IStorageObject& local, const SyncedStorageObject& row, const std::string& wish) {
  const StorageObjectRef before = BeforeWish(local, row, wish);
  if (!before || !IsCarriedOutOrNot(row, *before, wish)) return false;
  if (!core_.inDoubt.MatchOwnWrite(row.Key, *before).empty()) return true;
  const std::lock_guard lock(local.Content());
  return StorageAncestorHash::Compute(*before) == local.AncestorHash;
}

FreeTask<ServerRows> StorageSynchronizer::FetchOverriddenRowsAsync(SynchronizeResult result, ServerRows known,
                                                                   StorageAccount account, Token token) {
  std::vector<std::string> keys;
  std::map<std::string, StorageObjectRef> locals;
  for (const auto& [key, over] : result.ServerOverrides) {
    const StorageObjectDefinition* definition = core_.types.FindSynced(key);
    if (!definition || known.contains(key)) continue;
    const StorageObjectRef local = co_await applier_.FindReadableAsync(*definition, token);
    if (!local || StorageAncestorHash::LocalUnchanged(*local)) continue;
    keys.push_back(key);
    locals[key] = local;
  }
  if (keys.empty()) co_return {};
  ServerRows rows = co_await core_.FetchRowsAsync(keys, account, token);
  // If the answer was slow, another device may have synchronized already. Drop rows in which it has changed more than
  // the override.
  std::erase_if(rows, [&](const auto& entry) {
    const auto& [key, row] = entry;
    const auto metadata = result.Metadata.find(key);
    const bool isAsBefore = metadata != result.Metadata.end() && metadata->second.Sequence == row.Sequence;
    return !isAsBefore && !HasOnlyWish(*locals.at(key), row, result.ServerOverrides.at(key).Data);
  });
  co_return rows;
}

// Compares copies whose sequence numbers do not fit the server's. The server sends no rows to a device that is already
// the master, even if a sign-out has deleted the device's data, or the server or the phone was restored from a backup.
// If this fails, the synchronization must end: the server might accept the number of a new object, and replace its row.
FreeTask<> StorageSynchronizer::CompareNumbersAsync(Metadata rows, StorageAccount account, Token token) {
  std::vector<std::string> keys;
  for (const auto& [key, metadata] : rows) {
    const StorageObjectDefinition* definition = core_.types.FindSynced(key);
    if (!definition || core_.held.Contains(key)) continue;
    const StorageObjectRef local = co_await applier_.FindReadableAsync(*definition, token);
    // If there is no local copy but a loaded object, that object is a default: the file was missing or damaged.
    const bool isNew =
        local ? !StorageAncestorHash::KnowsServer(*local) : core_.cache.Find(definition->Type) != nullptr;
    const bool isAhead = local && StorageAncestorHash::HasAgreed(*local) &&
                         metadata.Sequence < StorageAncestorHash::AgreedSequence(*local);
    if (isNew || isAhead || (local && IsBehind(key, *local, metadata.Sequence))) keys.push_back(key);
  }
  if (keys.empty()) co_return;
  const ServerRows found = co_await core_.FetchRowsAsync(keys, account, token);
  co_await resolution_.SettleAsync(found, {}, token);
}

// Rebuilds the record of held rows if it was lost. If this fails, the synchronization must end: the device's copies
// would replace rows that must be held.
FreeTask<> StorageSynchronizer::RebuildLostHoldsAsync(StorageAccount account, Token token) {
  if (!core_.held.RecordLost()) co_return;
  const std::vector<std::string>& scope = core_.types.KeyScope();
  const ServerRows all = co_await core_.FetchRowsAsync(scope, account, token);
  co_await resolution_.HoldLegacyRowsAsync(all, token);
  core_.held.MarkRecordRebuilt();
}

void StorageSynchronizer::ReleaseHeldKeysOutsideScope() {
  for (const std::string& key : core_.held.Snapshot()) {
    if (!core_.types.IsSynced(key)) core_.held.Release(key);
  }
}

FreeTask<> StorageSynchronizer::CompareHeldRowsAsync(StorageAccount account, Token token) {
  const std::set<std::string> held = core_.held.Snapshot();
  if (held.empty()) co_return;
  const auto fetching = co_await base::Settled(core_.FetchRowsAsync({held.begin(), held.end()}, account, token));
  if (const std::exception_ptr failure = fetching.Failure()) {
    if (MustPass(failure)) std::rethrow_exception(failure);
    Log().Warn("Could not read the held storage rows; they stay held. Error: {}", base::MessageOf(failure));
    co_return;
  }
  core_.held.ReleaseThoseWithoutRowIn(fetching.Result());
  co_await resolution_.SettleAsync(fetching.Result(), {}, token);
}

FreeTask<> StorageSynchronizer::ApplyOverridesAsync(ServerOverrides overrides, ServerRows rows, StorageAccount account,
                                                    Token token) {
  for (const auto& [key, over] : core_.held.Only(overrides)) {
    if (over.Data.empty()) continue;
    const std::string message = "Server override for " + key +
                                " not applied: its legacy row does not deserialize in this build. Its token is "
                                "acknowledged; re-send it once a build reads the row.";
    Log().Warn("{}", message);
    core_.tracker.NotifyCriticalError("HeldRowOverrideNotApplied", message, "", true);
  }
  std::exception_ptr undone;  // the first failure; the other overrides are still applied
  for (const auto& [key, over] : core_.held.Without(overrides)) {
    const StorageObjectDefinition* definition = core_.types.Find(key);
    if (!definition) {
      Log().Info("Skipping server override for unknown key {}", key);
      continue;
    }
    if (definition->LocalOnly) {
      Log().Info("Skipping server override for LocalOnly key {}", key);
      continue;
    }
    if (over.Data.empty()) continue;
    const auto applying = co_await base::Settled(applier_.ProcessServerOverrideAsync(*definition, over, token));
    if (const std::exception_ptr failure = applying.Failure()) {
      if (MustPass(failure)) std::rethrow_exception(failure);
      if (!undone) undone = failure;
      continue;
    }
    const SyncedStorageObject* row = RowWithData(rows, key);
    if (applying.Result() && row) RecordOverride(*definition, *row, over, account);
  }
  if (undone) std::rethrow_exception(undone);  // otherwise the server would forget the override
}

// Records the row with and without the override as own uploads. Another device may apply the same override before this
// one has reported it, or the server may still have the row without it; neither is a conflict.
void StorageSynchronizer::RecordOverride(const StorageObjectDefinition& definition, const SyncedStorageObject& row,
                                         const OverrideObject& over, const StorageAccount& account) {
  using Serializer = SyncedStorageSerializer;
  try {
    const StorageObjectRef before = Serializer::Deserialize(definition.Type, row.Data);
    const StorageObjectRef after = Serializer::DeserializeAndMerge(*before, over.Data);
    core_.inDoubt.Record(account.InDoubtGeneration,
                         {{definition.Key, row.Sequence, Serializer::Serialize(*before).Remote},
                          {definition.Key, row.Sequence, Serializer::Serialize(*after).Remote}});
  } catch (const base::InvalidData&) {  // the row cannot be read by this build
  }
}

}  // namespace server
