#include "server/storage/sync/StorageUpload.h"

#include <algorithm>

#include "sdk/core/ConnectivityService.h"
#include "server/core/ConnectivityAwaiter.h"
#include "server/core/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

static std::string Join(const std::vector<std::string>& keys) {
  std::string all;
  for (const std::string& key : keys) all += (all.empty() ? "" : ", ") + key;
  return all;
}

FlushResult StorageUpload::Failed(std::string message, std::exception_ptr error) {
  return {
      .Status = FlushStatus::LocalSavedRemoteFailed, .ErrorMessage = std::move(message), .Exception = std::move(error)};
}

SharedTask<FlushResult> StorageUpload::PushAsync(FlushOperationRef operation, Token token) {
  const std::vector<SyncedStorageObject> rows = operation->Attempt.Rows;
  const std::vector<std::string> keys = operation->Attempt.Keys();
  // A kill or a broken connection must not turn our own row into somebody else's.
  const auto doubtful = core_.inDoubt.Record(operation->Account.InDoubtGeneration, rows);
  const SharedTask<PutObjectsAtomicResult> putting =
      core_.ClientFor(operation->Account).PutObjectsAtomicAsync(core_.InstallationId(), rows, token);
  co_await base::Settled(putting).Anywhere();

  if (const std::exception_ptr error = putting.Failure()) {
    if (!StorageRemoteFailures::IsOutcomeUnknown(error)) core_.inDoubt.Withdraw(doubtful);
    if (MustPass(error)) std::rethrow_exception(error);
    if (TransientNetworkFailure::IsDeadlineExceeded(error)) {
      core_.tracker.WriteTimedOut(keys, operation->BackOff->RetryCount());
    }
    const std::string message = "Failed to save to remote storage for keys: " + Join(keys);
    StorageRemoteFailures::Log(error, message);
    co_return Failed(message + ". Data saved locally.", error);
  }
  const PutObjectsAtomicResult answer = putting.Result();
  if (answer.Status == PutObjectStatus::SyncRequired) {
    core_.inDoubt.Withdraw(doubtful);  // but not when the numbers do not fit: the row there may be this one
    co_return co_await SynchronizeFirstAsync(operation, token).Anywhere();
  }
  if (answer.Status == PutObjectStatus::SequenceOutOfOrder) {
    const std::string message = "Sequence out of order for one or more objects in atomic put.";
    Log().Warn("{}", message);
    co_return {.Status = FlushStatus::SequenceOutOfOrder,
               .ErrorMessage = message,
               .SequenceMismatches = answer.SequenceMismatches};
  }
  for (const SyncedStorageObject& row : rows) co_await applier_.ConfirmAsync(row, true, token).Anywhere();
  Log().Info("Saved {} objects to remote storage atomically.", rows.size());
  co_return {.Status = operation->HasSynchronized ? FlushStatus::SuccessAfterSync : FlushStatus::Success};
}

// Another device has written since.
SharedTask<FlushResult> StorageUpload::SynchronizeFirstAsync(FlushOperationRef operation, Token token) {
  const std::vector<std::string> keys = operation->Attempt.Keys();
  const SharedTask<> synchronizing = synchronizer_.SynchronizeAsync(operation->Account, token);
  co_await base::Settled(synchronizing).Anywhere();
  if (const std::exception_ptr error = synchronizing.Failure()) {
    if (MustPass(error)) std::rethrow_exception(error);
    co_return Failed("Failed to save to remote storage for keys: " + Join(keys) + ". Data saved locally.", error);
  }
  const bool isOwed = std::ranges::any_of(keys, [&](const std::string& key) { return core_.owed.Contains(key); });
  const bool isFirst = !std::exchange(operation->HasSynchronized, true);
  if (!isOwed) co_return {.Status = FlushStatus::SuccessAfterSync};
  operation->MustStageAgain = isFirst;
  co_return Failed(
      "Sync completed, but the server still requires synchronization and the remote write remains pending.");
}

SharedTask<bool> StorageUpload::RetryAsync(FlushOperationRef operation, Token token) {
  constexpr int mostConflicts = 16;
  if (std::exchange(operation->MustStageAgain, false)) co_return true;
  const FlushStatus status = operation->Result.Status;
  if (status == FlushStatus::LocalSavedRemoteFailed) {
    co_return co_await PauseAsync(operation, token).Anywhere();
  }
  if (status != FlushStatus::SequenceOutOfOrder) co_return false;
  if (++operation->Conflicts > mostConflicts) {
    Log().Error("Aborting flush after {} sequence conflict retries", mostConflicts);
    co_return false;
  }
  co_return co_await SettleConflictAsync(operation, token).Anywhere();
}

SharedTask<bool> StorageUpload::PauseAsync(FlushOperationRef operation, Token token) {
  const int pauseMs = operation->BackOff->NextDelayMs();
  if (pauseMs < 0) co_return false;
  Log().Info("Retrying flush (attempt {}/{}) after {}ms back-off", operation->BackOff->RetryCount(),
             operation->BackOff->MaxRetries(), pauseMs);
  co_await ConnectivityAwaiter::PauseAsync(core_.needs.connectivity, pauseMs, core_.settings.retryMaxDelayMs, token)
      .Anywhere();
  co_return true;
}

SharedTask<bool> StorageUpload::SettleConflictAsync(FlushOperationRef operation, Token token) {
  const int retryIndex = operation->BackOff->RetryCount();
  std::map<std::string, std::int64_t> onServer = operation->Result.SequenceMismatches;
  const bool isAny = onServer.empty();  // the server does not say which
  std::vector<std::string> keys;
  for (const SyncedStorageObject& row : operation->Attempt.Rows) {
    if (isAny) onServer[row.Key] = row.Sequence;
    if (!onServer.contains(row.Key)) continue;
    core_.tracker.ConflictOnWrite(row.Key, row.Sequence, onServer[row.Key], retryIndex);
    keys.push_back(row.Key);
  }
  if (keys.empty()) co_return true;  // it names none of those that were sent

  SharedTask<ServerRows> reading;
  do {
    reading = core_.ClientFor(operation->Account).GetObjectsAsync(keys, token);
    co_await base::Settled(reading).Anywhere();
    if (!reading.Failure()) break;
    if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
    StorageRemoteFailures::Log(reading.Failure(), "Failed to fetch remote content for sequence-conflict resolution");
  } while (co_await PauseAsync(operation, token).Anywhere());
  if (reading.Failure()) {
    operation->Result.Status = FlushStatus::LocalSavedRemoteFailed;
    operation->Result.ErrorMessage = "Sequence conflict on " + Join(keys) +
                                     ": the server copy could not be fetched; the local copy is kept and will be "
                                     "compared on the next flush or sync.";
    co_return false;
  }

  const ServerRows rows = reading.Result();
  for (const std::string& key : keys) {
    const auto row = rows.find(key);
    if (row != rows.end() && !row->second.Data.empty()) continue;
    core_.tracker.ConflictClassified(key, StorageConflictClassification::Unknown, retryIndex, false);
  }
  co_await resolution_.SettleAsync(rows, ConflictSource::Flush, retryIndex, token).Anywhere();
  for (const SyncedStorageObject& row : operation->Attempt.Rows) {
    const auto sequence = onServer.find(row.Key);
    const StorageObjectRef local = core_.cache.Find(core_.types.Find(row.Key)->Type);
    const bool isSettled = sequence == onServer.end() || !local || local->Sequence() != row.Sequence;
    if (isSettled) continue;
    const std::lock_guard lock(local->Content());
    local->SetSequence(sequence->second + 1);  // the server has nothing to compare with
    local->AncestorSequence = 0;
  }
  co_return true;
}

}  // namespace server
