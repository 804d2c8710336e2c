#include "server/storage/sync/StorageUpload.h"

#include <algorithm>

#include "base/Letters.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"
#include "server/storage/sync/StorageRemoteFailures.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<FlushResult> StorageUpload::PushAsync(FlushOperationRef operation, Token token) {
  const FlushAttempt& attempt = operation->Attempt;
  if (attempt.Rows.empty()) {
    const FlushStatus status = attempt.DidWriteLocally ? FlushStatus::SuccessLocalOnly : FlushStatus::Skipped;
    Log().Info("Nothing pushed, all objects are stale or local only ({})", base::NameOf(status));
    co_return {.Status = status};
  }
  std::exception_ptr failure;
  try {
    const auto unseen = co_await FindUnseenRowsAsync(operation, token);
    if (!unseen.empty()) {
      co_return {.Status = FlushStatus::SequenceOutOfOrder,
                 .ErrorMessage =
                     "The server already has copies of objects that were created on this device; the upload would "
                     "replace them.",
                 .SequenceMismatches = unseen};
    }
    const auto answer = co_await PutObjectsAtomicTrackingTimeoutAsync(operation, token);
    co_return co_await ReadAnswerAsync(answer, operation, token);
  } catch (...) {
    failure = std::current_exception();
  }
  if (MustPass(failure)) std::rethrow_exception(failure);
  const std::string message = "Failed to save to remote storage for keys: " + base::Joined(attempt.Keys());
  if (!StorageRemoteFailures::WasReported(failure)) StorageRemoteFailures::Log(failure, message, token);
  NotifyWriteResults(attempt, false);
  co_return {.Status = FlushStatus::LocalSavedRemoteFailed,
             .ErrorMessage = message + ". Data saved locally.",
             .Exception = failure};
}

// The first upload of an object has the sequence number 1. The server may accept this number although a row with the
// same key exists. This function finds such rows, so that no upload replaces them.
FreeTask<std::map<std::string, std::int64_t>> StorageUpload::FindUnseenRowsAsync(FlushOperationRef operation,
                                                                                 Token token) {
  std::map<std::string, StorageObjectRef> unknown;
  for (const SyncedStorageObject& row : operation->Attempt.Rows) {
    const StorageObjectRef live = core_.cache.Find(core_.types.Find(row.Key)->Type);
    const bool isUnknown = live && row.Sequence == 1 && !StorageAncestorHash::HasAgreed(*live) &&
                           live->Notes().Source() == LoadSource::DefaultRemoteFailedOnLoad;
    if (isUnknown) unknown[row.Key] = live;
  }
  if (unknown.empty()) co_return {};
  std::vector<std::string> keys;
  for (const auto& [key, live] : unknown) keys.push_back(key);
  const SharedTask<ServerRows> reading = core_.ClientFor(operation->Account).GetObjectsAsync(keys, token);
  co_await core_.early.SettledAsync(reading, token);
  const ServerRows rows = reading.Result();
  std::map<std::string, std::int64_t> unseen;
  for (const auto& [key, live] : unknown) {
    if (const SyncedStorageObject* row = RowWithData(rows, key)) {
      unseen[key] = row->Sequence;
    } else {
      live->Notes().Replace(LoadSource::DefaultNoServerData);
    }
  }
  co_return unseen;
}

FreeTask<PutObjectsAtomicResult> StorageUpload::PutObjectsAtomicTrackingTimeoutAsync(FlushOperationRef operation,
                                                                                     Token token) {
  const std::vector<SyncedStorageObject> rows = operation->Attempt.Rows;
  // Throws before anything is recorded if the client is not ready.
  ISyncedStorageClient& client = core_.ClientFor(operation->Account);
  // Recorded first, so that after a kill or a broken connection this device recognizes its own row.
  const auto doubtful = core_.inDoubt.Record(operation->Account.InDoubtGeneration, rows);
  const SharedTask<PutObjectsAtomicResult> putting = client.PutObjectsAtomicAsync(core_.InstallationId(), rows, token);
  co_await core_.early.SettledAsync(putting, token);
  if (const std::exception_ptr error = putting.Failure()) {
    if (!StorageRemoteFailures::IsOutcomeUnknown(error)) core_.inDoubt.Withdraw(doubtful);
    if (!MustPass(error) && TransientNetworkFailure::IsDeadlineExceeded(error)) {
      core_.tracker.NotifyWriteTimedOut(operation->Attempt.Keys(), operation->BackOff->RetryCount());
    }
    std::rethrow_exception(error);
  }
  // Not withdrawn if the sequence numbers do not fit: the row on the server may come from this very upload.
  if (putting.Result().Status == PutObjectStatus::SyncRequired) core_.inDoubt.Withdraw(doubtful);
  co_return putting.Result();
}

FreeTask<FlushResult> StorageUpload::ReadAnswerAsync(PutObjectsAtomicResult answer, FlushOperationRef operation,
                                                     Token token) {
  if (answer.Status == PutObjectStatus::SyncRequired) {
    co_return co_await SynchronizeForFlushAsync(operation, token);
  }
  if (answer.Status == PutObjectStatus::SequenceOutOfOrder) {
    const std::string message = "Sequence out of order for one or more objects in atomic put.";
    Log().Warn("{}", message);
    co_return {.Status = FlushStatus::SequenceOutOfOrder,
               .ErrorMessage = message,
               .SequenceMismatches = answer.SequenceMismatches};
  }
  const FlushAttempt& attempt = operation->Attempt;
  for (const SyncedStorageObject& row : attempt.Rows) co_await applier_.ConfirmAsync(row, true);
  Log().Info("Saved {} objects to remote storage atomically.", attempt.Rows.size());
  NotifyWriteResults(attempt, true);
  co_return {.Status = operation->HasSynchronized ? FlushStatus::SuccessAfterSync : FlushStatus::Success};
}

// Another device has become the master: synchronizes first.
FreeTask<FlushResult> StorageUpload::SynchronizeForFlushAsync(FlushOperationRef operation, Token token) {
  co_await synchronizer_.SynchronizeInternalAsync(operation->Account, token);
  const bool isFirst = !std::exchange(operation->HasSynchronized, true);
  if (!HasPendingUploadFor(*operation)) co_return {.Status = FlushStatus::SuccessAfterSync};
  operation->MustStageAgain = isFirst;
  co_return {.Status = FlushStatus::LocalSavedRemoteFailed,
             .ErrorMessage =
                 "Sync completed, but the server still requires synchronization and the remote write remains pending."};
}

bool StorageUpload::HasPendingUploadFor(const FlushOperation& operation) const {
  const std::vector<std::string> pushed = operation.Attempt.Keys();
  return std::ranges::any_of(operation.Objects, [&](const StorageObjectRef& object) {
    const std::string key = core_.types.Get(object->Type()).Key;
    if (object->IsDeleted() || !core_.owed.Contains(key)) return false;
    return std::ranges::find(pushed, key) != pushed.end() ||
           (!core_.held.Contains(key) && !core_.IsOnServer(key, *object));
  });
}

void StorageUpload::NotifyWriteResults(const FlushAttempt& attempt, bool succeeded) const {
  const int durationMs = static_cast<int>((base::Uptime() - attempt.StartedAt) * 1000);
  for (const SyncedStorageObject& row : attempt.Rows) {
    core_.tracker.NotifyWriteResult(row.Key, durationMs, static_cast<int>(base::Utf16Length(row.Data)), succeeded);
  }
}

}  // namespace server
