#include "server/storage/sync/StorageFlushWriter.h"

#include "base/Time.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/FailedToSaveLocalError.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::CancellationToken;
using base::FreeTask;
using enum FlushKeyOutcome;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<FlushResult> StorageFlushWriter::FlushInternalWithResult(FlushOperationRef operation,
                                                                  CancellationToken token) {
  const double start = base::Uptime();
  guard_.EnsureLocalDataOwnedByCurrentUser();
  operation->Account = core_.Account();
  const std::string& user = operation->Account.UserId;
  if (operation->OwnerUserId.empty()) operation->OwnerUserId = user;
  const bool isOurs = operation->OwnerUserId == user || user.empty();
  try {
    if (!isOurs) throw AccountChanged();
    operation->BackOff.emplace(core_.settings.maxFlushRetries, core_.settings.retryBaseDelayMs,
                               core_.settings.retryMaxDelayMs);
    bool isWanted = true;
    while (isWanted) {
      co_await TryAsync(operation, token);
      isWanted =
          !StorageFlushOutcomes::IsSuccessful(operation->Result.Status) && co_await retry_.RetryFlush(operation, token);
    }
    ClearDirtyForSuccessfulFlush(*operation);  // also for objects beside one that could not be written
    if (!operation->OwedWhileUnsynced.empty() && core_.isSynced) uploadLater_(operation->OwedWhileUnsynced, user);
    if (operation->Unsaved) std::rethrow_exception(operation->Unsaved);
    RecordFlushMetrics(*operation, base::Uptime() - start);
    operation->Result.Outcomes = operation->Outcomes->Finish(operation->Result.Status, operation->AdoptionsAtStart);
    co_return operation->Result;
  } catch (const AccountChanged&) {
    Log().Info("Skipped a save started for another account: the account changed before it ran.");
    FlushResult skipped{.Status = FlushStatus::Skipped};
    for (const StorageObjectRef& object : operation->Objects) {  // otherwise they would count as saved
      skipped.Outcomes[core_.types.Get(object->Type()).Key] = object->IsDeleted() ? SkippedDeleted : Unspecified;
    }
    co_return skipped;
  }
}

FreeTask<> StorageFlushWriter::TryAsync(FlushOperationRef operation, CancellationToken token) {
  operation->Attempt = {.WasSynced = core_.isSynced};
  operation->Outcomes->BeginAttempt();
  // Skip objects that have received the server's content.
  std::erase_if(operation->Objects, [&](const StorageObjectRef& object) {
    const bool isAdopted = object->Notes().Adoption > operation->AdoptionsAtStart;
    const bool isOwed = core_.owed.Contains(core_.types.Get(object->Type()).Key);
    return isAdopted && !isOwed && StorageAncestorHash::LocalUnchanged(*object);
  });
  std::vector<StorageObjectRef> staged;
  for (const StorageObjectRef& object : operation->Objects) {
    const auto staging = co_await base::Settled(StageObjectAsync(object, operation, token));
    if (MustPass(staging.Failure())) std::rethrow_exception(staging.Failure());
    if (!staging.Failure()) {
      staged.push_back(object);
    } else if (!operation->Unsaved) {
      operation->Unsaved = staging.Failure();  // continue with the other objects
    }
  }
  operation->Objects = std::move(staged);
  HoldBackHeldKeys(*operation);
  operation->Outcomes->SetPushed(operation->Attempt.Keys());
  operation->Result = co_await upload_.PushAsync(operation, token);
}

FreeTask<> StorageFlushWriter::StageObjectAsync(StorageObjectRef object, FlushOperationRef operation,
                                                CancellationToken token) {
  const StorageObjectDefinition definition = core_.types.Get(object->Type());
  if (object->IsDeleted()) {
    Log().Warn("Cannot flush deleted object {}. Skipping.", definition.Type.Name());
    operation->Outcomes->Record(definition.Key, SkippedDeleted);
    co_return;
  }
  const StorageObjectRef before = core_.cache.Set(definition.Type, object);
  const auto saving = co_await base::Settled(SaveAsync(definition, object, operation, token));
  const std::exception_ptr failure = saving.Failure();
  if (!failure) co_return core_.NoteSaved(definition.Key);
  core_.cache.Set(definition.Type, before);
  if (MustPass(failure)) std::rethrow_exception(failure);
  core_.ReportUnsaved(definition.Key, failure);
  throw FailedToSaveLocalError(
      "Failed to save to local storage for " + definition.Key + ": " + base::MessageOf(failure), definition, failure);
}

FreeTask<> StorageFlushWriter::SaveAsync(StorageObjectDefinition definition, StorageObjectRef object,
                                         FlushOperationRef operation, CancellationToken token) {
  const std::string& key = definition.Key;
  FlushAttempt& attempt = operation->Attempt;
  SyncedStorageSerializer::Forms forms;
  // A new object has no sequence number. If the device has an earlier file, the object stays without a number: the
  // server refuses the upload, and both copies get compared.
  const bool isFirst = object->Sequence() == 0 && !core_.files.Exists(key);
  {
    const std::lock_guard lock(object->Content());
    if (isFirst) {
      object->SetSequence(1);
      // Makes StorageUpload ask for the server's row before the upload.
      object->Notes().Replace(LoadSource::DefaultRemoteFailedOnLoad);
    }
    object->OnBeforeSave();
    object->InstallationId = attempt.WasSynced ? core_.InstallationId() : "";
    forms = SyncedStorageSerializer::Serialize(*object);
  }
  const bool isWritten = core_.early.TakeWritten(key, forms.Local);
  if (!isWritten && co_await TrySkipUnchangedAsync(key, forms.Local, operation, token)) {
    operation->Outcomes->Record(key, Unchanged);
    if (!ShouldRetryRemoteDespiteLocalSkip(definition, *object, *operation)) co_return;
  } else {
    if (!isWritten) {
      co_await core_.files.WriteTextAsync(key, forms.Local, definition.Encryption, token);
      core_.written.Set(key, forms.Local);
    }
    operation->Known.insert(key);
    attempt.DidWriteLocally = true;
    operation->Outcomes->Record(key, SavedLocally);
  }
  if (definition.LocalOnly) co_return;
  core_.MarkPendingUpload(key);  // cleared when the server has confirmed it
  if (!attempt.WasSynced) {
    operation->OwedWhileUnsynced.push_back(object);
    co_return;
  }
  // The same object may be given twice.
  std::erase_if(attempt.Rows, [&key](const SyncedStorageObject& row) { return row.Key == key; });
  attempt.Rows.push_back({key, forms.Sequence, forms.Remote});
}

FreeTask<bool> StorageFlushWriter::TrySkipUnchangedAsync(std::string key, std::string text, FlushOperationRef operation,
                                                         CancellationToken token) {
  if (core_.written.IsSame(key, text)) {
    if (!operation->Known.insert(key).second) {  // known from an earlier attempt
      Log().Info("Skipping save for {} as object has not changed (operation cache)", key);
      operation->HasSkippedByOperation = true;
    } else {
      Log().Info("Skipping save for {} as object has not changed (hash cache)", key);
      operation->HasSkippedByHash = true;
    }
    co_return true;
  }
  if (!core_.files.Exists(key)) co_return false;
  const auto reading = co_await base::Settled(core_.files.ReadTextAsync(key, token));
  if (reading.Failure()) {
    if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
    Log().Exception(reading.Failure(), "Failed to compare local storage for " + key);
    co_return false;
  }
  if (reading.Result() != text) co_return false;
  core_.written.Set(key, text);
  Log().Info("Skipping save for {} as object has not changed (disk compare)", key);
  operation->HasSkippedByDisk = true;
  operation->Known.insert(key);
  co_return true;
}

// Returns whether an unchanged file must still be uploaded.
bool StorageFlushWriter::ShouldRetryRemoteDespiteLocalSkip(const StorageObjectDefinition& definition,
                                                           IStorageObject& object, const FlushOperation& operation) {
  if (definition.LocalOnly || !operation.Attempt.WasSynced) return false;
  if (operation.BackOff->RetryCount() > 0 || operation.Refused.contains(definition.Key)) return true;
  const bool isWanted = core_.dirty.IsDirty(definition.Type) || core_.owed.Contains(definition.Key);
  return isWanted && !core_.IsOnServer(definition.Key, object);
}

void StorageFlushWriter::HoldBackHeldKeys(FlushOperation& operation) {
  std::erase_if(operation.Attempt.Rows, [&](const SyncedStorageObject& row) {
    if (!core_.held.Contains(row.Key)) return false;
    operation.Outcomes->Record(row.Key, SavedLocallyUploadPending);
    return true;
  });
}

void StorageFlushWriter::RecordFlushMetrics(const FlushOperation& operation, double seconds) {
  const int rate = core_.settings.captureRate;
  if (!core_.settings.enableFlushMetrics || rate <= 0) return;
  metrics_.seconds += seconds;
  metrics_.operationSkips += operation.HasSkippedByOperation;
  metrics_.hashSkips += operation.HasSkippedByHash;
  metrics_.diskSkips += operation.HasSkippedByDisk;
  if (++metrics_.flushes % rate != 0) return;
  Log().Info("Flush summary: total={}, avgMs={:.2f}, opCacheSkips={}, hashSkips={}, diskSkips={}", metrics_.flushes,
             metrics_.seconds * 1000 / metrics_.flushes, metrics_.operationSkips, metrics_.hashSkips,
             metrics_.diskSkips);
}

void StorageFlushWriter::ClearDirtyForSuccessfulFlush(const FlushOperation& operation) {
  if (!StorageFlushOutcomes::IsSuccessful(operation.Result.Status)) return;
  for (const StorageObjectRef& object : operation.Objects) {
    const auto version = operation.DirtyVersionsAtStart.find(object->Type());
    if (object->IsDeleted() || version == operation.DirtyVersionsAtStart.end()) continue;
    core_.dirty.ClearDirtyIfUnchanged(object->Type(), version->second);
  }
}

}  // namespace server
