#include "server/storage/sync/StorageFlushRetry.h"

#include "base/Letters.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageRetryPause.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using Refusal = StorageFlushRetry::Refusal;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<bool> StorageFlushRetry::RetryFlush(FlushOperationRef operation, Token token) {
  constexpr int mostConflicts = 16;
  if (std::exchange(operation->MustStageAgain, false)) co_return true;
  const FlushStatus status = operation->Result.Status;
  if (status == FlushStatus::SequenceOutOfOrder) {
    if (++operation->Conflicts <= mostConflicts) {
      co_return co_await RetrySequenceOutOfOrderAsync(operation, token);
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
  co_await PauseAsync(pauseMs, token);
  co_return true;
}

FreeTask<> StorageFlushRetry::PauseAsync(int pauseMs, Token token) {
  return PauseForRetryAsync(core_, pauseMs, core_.settings.retryMaxDelayMs, "Flush retry waiting on connectivity",
                            std::move(token));
}

// Returns true for a row of a newer build that the local copy may replace. False if this device never knew the row:
// such a row must be held.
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

// Returns the rows that the server has refused; all sent rows if the server does not name them.
static std::vector<Refusal> FindRefused(const FlushOperation& operation) {
  const std::map<std::string, std::int64_t>& named = operation.Result.SequenceMismatches;
  std::vector<Refusal> refused;
  for (const SyncedStorageObject& row : operation.Attempt.Rows) {
    const auto one = named.find(row.Key);
    if (one != named.end()) refused.push_back({row.Key, row.Sequence, one->second});
    if (named.empty()) refused.push_back({row.Key, row.Sequence, row.Sequence});
  }
  return refused;
}

// Keeps only the rows with another sequence number on the server, unless there are none.
static void KeepMisfits(std::vector<Refusal>& refused, const ServerRows& rows) {
  std::vector<Refusal> misfits;
  for (const auto& [key, sent, _] : refused) {
    const auto row = rows.find(key);
    if (row == rows.end() || row->second.Sequence + 1 == sent) continue;
    misfits.push_back({key, sent, row->second.Sequence});
  }
  if (!misfits.empty()) refused = std::move(misfits);
}

FreeTask<bool> StorageFlushRetry::RetrySequenceOutOfOrderAsync(FlushOperationRef operation, Token token) {
  Log().Info("Retrying flush immediately due to sequence conflict");
  std::vector<Refusal> refused = FindRefused(*operation);
  if (refused.empty()) co_return true;  // the server has named none of the sent rows
  std::vector<std::string> keys;
  for (const Refusal& one : refused) keys.push_back(one.key);
  operation->Refused.insert(keys.begin(), keys.end());

  std::optional<ServerRows> rows = co_await FetchSequenceConflictRemoteAsync(operation, keys, token);
  if (!rows) {
    operation->Result.Status = FlushStatus::LocalSavedRemoteFailed;
    operation->Result.ErrorMessage = "Sequence conflict on " + base::Joined(keys) +
                                     ": the server copy could not be fetched; the local copy is kept and will be "
                                     "compared on the next flush or sync.";
    co_return false;
  }
  if (operation->Result.SequenceMismatches.empty()) KeepMisfits(refused, *rows);
  co_await SettleAsync(std::move(refused), std::move(*rows), operation->BackOff->RetryCount(), token);
  co_return true;
}

FreeTask<> StorageFlushRetry::SettleAsync(std::vector<Refusal> refused, ServerRows rows, int retryIndex, Token token) {
  const auto reportUnknown = [&](const std::string& key) {
    core_.tracker.NotifyConflictClassified(key, StorageConflictClassification::Unknown, retryIndex, false);
  };
  for (const auto& [key, sent, onServer] : refused) {
    core_.tracker.NotifyConflictOnWrite(key, sent, onServer, retryIndex);
    const SyncedStorageObject* row = RowWithData(rows, key);
    if (row && !IsUnreadable(*row)) continue;
    if (row) rows.erase(key);
    reportUnknown(key);
  }
  co_await resolution_.SettleAsync(rows, {.source = ConflictSource::Flush, .retryIndex = retryIndex}, token);
  for (const Refusal& one : refused) {
    if (core_.held.Contains(one.key)) {  // held during the comparison above, since this build cannot read the row
      reportUnknown(one.key);
    } else if (!RowWithData(rows, one.key)) {  // compared rows have a new number already
      Renumber(one);
    }
  }
}

void StorageFlushRetry::Renumber(const Refusal& refusal) {
  const StorageObjectRef local = core_.cache.Find(core_.types.Find(refusal.key)->Type);
  if (!local || local->Sequence() != refusal.sent) return;
  const std::lock_guard lock(local->Content());
  local->SetSequence(refusal.onServer + 1);
  local->AncestorSequence = 0;
}

FreeTask<std::optional<ServerRows>> StorageFlushRetry::FetchSequenceConflictRemoteAsync(FlushOperationRef operation,
                                                                                        std::vector<std::string> keys,
                                                                                        Token token) {
  while (true) {
    const SharedTask<ServerRows> reading = core_.ClientFor(operation->Account).GetObjectsAsync(keys, token);
    co_await core_.early.SettledAsync(reading, token);
    if (!reading.Failure()) co_return reading.Result();
    if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
    Log().Exception(reading.Failure(), "Failed to fetch remote content for sequence-conflict resolution");
    const int pauseMs = operation->BackOff->NextDelayMs();
    if (pauseMs < 0) co_return std::nullopt;
    co_await PauseAsync(pauseMs, token);
  }
}

}  // namespace server
