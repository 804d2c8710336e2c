#include "server/storage/sync/StorageFlushRetry.h"

#include "base/Letters.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageRetryPause.h"

namespace server {
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

SharedTask<bool> StorageFlushRetry::RetryFlush(FlushOperationRef operation, Token token) {
  constexpr int mostConflicts = 16;
  if (std::exchange(operation->MustStageAgain, false)) co_return true;
  const FlushStatus status = operation->Result.Status;
  if (status == FlushStatus::SequenceOutOfOrder) {
    if (++operation->Conflicts <= mostConflicts) {
      co_return co_await RetrySequenceOutOfOrderAsync(operation, token).Anywhere();
    }
    Log().Error("Aborting flush after {} sequence conflict retries", mostConflicts);
    co_return false;
  }
  if (status != FlushStatus::LocalSavedRemoteFailed) co_return false;
  sdk::BackOff& backOff = *operation->BackOff;
  const int pauseMs = backOff.NextDelayMs();
  if (pauseMs < 0) {
    if (backOff.RetryCount() > 0) {
      Log().Error("Maximum retry attempts ({}) reached, giving up", backOff.MaxRetries());
    }
    co_return false;
  }
  Log().Info("Retrying flush (attempt {}/{}) after {}ms back-off", backOff.RetryCount(), backOff.MaxRetries(), pauseMs);
  co_await PauseAsync(pauseMs, token).Anywhere();
  co_return true;
}

SharedTask<> StorageFlushRetry::PauseAsync(int pauseMs, Token token) {
  return PauseForRetryAsync(core_, pauseMs, core_.settings.retryMaxDelayMs, "Flush retry waiting on connectivity",
                            std::move(token));
}

// A row of a newer build: the local copy replaces it, unless this device never knew the row.
bool StorageFlushRetry::IsUnreadable(const SyncedStorageObject& row) const {
  const StorageType type = core_.types.Find(row.Key)->Type;
  if (StorageHeldRows::MustHold(row.Sequence, core_.cache.Find(type))) return false;
  try {
    SyncedStorageSerializer::Deserialize(type, row.Data);
    return false;
  } catch (const base::InvalidData& error) {
    Log().Warn(
        "Cannot deserialize remote payload for {} during sequence-conflict resolution; falling back to sequence-only "
        "correction. Error: {}",
        row.Key, error.what());
    return true;
  }
}

// When the server does not say which ones it has refused: those whose rows have other numbers, if there are any.
static void KeepMisfits(std::vector<SyncedStorageObject>& refused, const ServerRows& rows,
                        std::map<std::string, std::int64_t>& onServer) {
  std::vector<SyncedStorageObject> misfits;
  for (const SyncedStorageObject& sent : refused) {
    const auto row = rows.find(sent.Key);
    if (row == rows.end() || row->second.Sequence + 1 == sent.Sequence) continue;
    onServer[sent.Key] = row->second.Sequence;
    misfits.push_back(sent);
  }
  if (!misfits.empty()) refused = std::move(misfits);
}

SharedTask<bool> StorageFlushRetry::RetrySequenceOutOfOrderAsync(FlushOperationRef operation, Token token) {
  Log().Info("Retrying flush immediately due to sequence conflict");
  std::map<std::string, std::int64_t> onServer = operation->Result.SequenceMismatches;
  const bool isAny = onServer.empty();  // the server does not say which
  std::vector<SyncedStorageObject> refused;
  std::vector<std::string> keys;
  for (const SyncedStorageObject& row : operation->Attempt.Rows) {
    if (isAny) onServer[row.Key] = row.Sequence;
    if (!onServer.contains(row.Key)) continue;
    refused.push_back(row);
    keys.push_back(row.Key);
  }
  if (keys.empty()) co_return true;  // it names none of those that were sent
  operation->Refused.insert(keys.begin(), keys.end());

  std::optional<ServerRows> rows = co_await FetchSequenceConflictRemoteAsync(operation, keys, token).Anywhere();
  if (!rows) {
    operation->Result.Status = FlushStatus::LocalSavedRemoteFailed;
    operation->Result.ErrorMessage = "Sequence conflict on " + base::Joined(keys) +
                                     ": the server copy could not be fetched; the local copy is kept and will be "
                                     "compared on the next flush or sync.";
    co_return false;
  }
  if (isAny) KeepMisfits(refused, *rows, onServer);
  const int retryIndex = operation->BackOff->RetryCount();
  for (const SyncedStorageObject& row : refused) {
    core_.tracker.NotifyConflictOnWrite(row.Key, row.Sequence, onServer[row.Key], retryIndex);
    const SyncedStorageObject* found = RowWithData(*rows, row.Key);
    if (found && !IsUnreadable(*found)) continue;
    if (found) rows->erase(row.Key);
    core_.tracker.NotifyConflictClassified(row.Key, StorageConflictClassification::Unknown, retryIndex, false);
  }
  co_await resolution_.SettleAsync(*rows, ConflictSource::Flush, retryIndex, token).Anywhere();
  for (const SyncedStorageObject& row : refused) {
    if (core_.held.Contains(row.Key)) {  // only now: this build cannot read the row
      core_.tracker.NotifyConflictClassified(row.Key, StorageConflictClassification::Unknown, retryIndex, false);
      continue;
    }
    if (RowWithData(*rows, row.Key)) continue;  // compared, and numbered after it
    const StorageObjectRef local = core_.cache.Find(core_.types.Find(row.Key)->Type);
    if (!local || local->Sequence() != row.Sequence) continue;
    const std::lock_guard lock(local->Content());
    local->SetSequence(onServer[row.Key] + 1);
    local->AncestorSequence = 0;
  }
  co_return true;
}

SharedTask<std::optional<ServerRows>> StorageFlushRetry::FetchSequenceConflictRemoteAsync(FlushOperationRef operation,
                                                                                          std::vector<std::string> keys,
                                                                                          Token token) {
  while (true) {
    const SharedTask<ServerRows> reading = core_.ClientFor(operation->Account).GetObjectsAsync(keys, token);
    co_await core_.early.SettledAsync(reading, token).Anywhere();
    if (!reading.Failure()) co_return reading.Result();
    if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
    Log().Exception(reading.Failure(), "Failed to fetch remote content for sequence-conflict resolution");
    const int pauseMs = operation->BackOff->NextDelayMs();
    if (pauseMs < 0) co_return std::nullopt;
    co_await PauseAsync(pauseMs, token).Anywhere();
  }
}

}  // namespace server
