#include "server/storage/sync/StorageFlushWriter.h"

#include "base/Time.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
using base::CancellationToken;
using base::SharedTask;
using enum FlushKeyOutcome;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

static bool IsSuccess(FlushStatus status) {
  return status <= FlushStatus::SuccessAfterSync || status == FlushStatus::Skipped;
}
static FlushKeyOutcome OutcomeOf(FlushStatus upload) {
  if (IsSuccess(upload)) return SavedToServer;
  return upload == FlushStatus::SequenceOutOfOrder ? RejectedSequenceOutOfOrder : SavedLocallyUploadPending;
}

SharedTask<FlushResult> StorageFlushWriter::FlushAsync(FlushOperationRef operation, CancellationToken token) {
  guard_.EnsureLocalDataOwnedByCurrentUser();
  operation->Account = core_.Account();
  const std::string& user = operation->Account.UserId;
  if (operation->OwnerUserId.empty()) operation->OwnerUserId = user;
  const bool isOurs = operation->OwnerUserId == user || user.empty();
  const double start = base::Uptime();
  try {
    if (!isOurs) throw AccountChanged();
    operation->BackOff.emplace(core_.settings.maxFlushRetries, core_.settings.retryBaseDelayMs,
                               core_.settings.retryMaxDelayMs);
    core_.adopted.clear();
    const std::vector<StorageObjectRef> objects = operation->Objects;
    bool isWanted = true;
    while (isWanted) {
      co_await TryAsync(operation, token).Anywhere();
      isWanted = !IsSuccess(operation->Result.Status) && co_await upload_.RetryAsync(operation, token).Anywhere();
    }
    for (const std::string& key : operation->Attempt.Keys()) {
      operation->Attempt.Outcomes[key] = OutcomeOf(operation->Result.Status);
    }
    RecordFlushMetrics(base::Uptime() - start);
    Finish(*operation);
    if (!operation->Attempt.WasSynced && core_.isSynced) uploadLater_(objects, user);
    co_return operation->Result;
  } catch (const AccountChanged&) {
    Log().Info("Skipped a save started for another account: the account changed before it ran.");
    FlushResult skipped{.Status = FlushStatus::Skipped};
    for (const StorageObjectRef& object : operation->Objects) {  // else they would pass for saved
      skipped.Outcomes[core_.types.Get(object->Type()).Key] = object->IsDeleted() ? SkippedDeleted : Unspecified;
    }
    co_return skipped;
  }
}

SharedTask<> StorageFlushWriter::TryAsync(FlushOperationRef operation, CancellationToken token) {
  operation->Attempt = {.WasSynced = core_.isSynced, .Outcomes = std::move(operation->Attempt.Outcomes)};
  FlushAttempt& attempt = operation->Attempt;
  std::erase_if(operation->Objects, [&](const StorageObjectRef& object) {  // what the server has given is no news there
    return core_.adopted.contains(object->Type()) && !core_.owed.Contains(core_.types.Get(object->Type()).Key);
  });
  std::exception_ptr unsaved;  // the first one; the others go on
  for (const StorageObjectRef& object : operation->Objects) {
    const SharedTask<> staging = StageObjectAsync(object, operation, token);
    co_await base::Settled(staging).Anywhere();
    if (MustPass(staging.Failure())) std::rethrow_exception(staging.Failure());
    if (!unsaved) unsaved = staging.Failure();
  }
  HoldBackHeldKeys(attempt);
  if (attempt.Rows.empty()) {
    if (unsaved) std::rethrow_exception(unsaved);
    operation->Result = {.Status = attempt.DidWriteLocally ? FlushStatus::SuccessLocalOnly : FlushStatus::Skipped};
    co_return;
  }
  operation->Result = co_await upload_.PushAsync(operation, token).Anywhere();
  if (unsaved) std::rethrow_exception(unsaved);
}

SharedTask<> StorageFlushWriter::StageObjectAsync(StorageObjectRef object, FlushOperationRef operation,
                                                  CancellationToken token) {
  const StorageObjectDefinition definition = core_.types.Get(object->Type());
  if (object->IsDeleted()) {
    Log().Warn("Cannot flush deleted object {}. Skipping.", definition.Type.Name());
    operation->Attempt.Outcomes[definition.Key] = SkippedDeleted;
    co_return;
  }
  const bool isCached = core_.settings.enableObjectCache;
  const StorageObjectRef before = isCached ? core_.cache.Set(definition.Type, object) : nullptr;
  const SharedTask<> saving = SaveAsync(definition, object, operation, token);
  co_await base::Settled(saving).Anywhere();
  if (!saving.Failure()) co_return;
  if (isCached) core_.cache.Set(definition.Type, before);
  std::rethrow_exception(saving.Failure());
}

SharedTask<> StorageFlushWriter::SaveAsync(StorageObjectDefinition definition, StorageObjectRef object,
                                           FlushOperationRef operation, CancellationToken token) {
  const std::string& key = definition.Key;
  FlushAttempt& attempt = operation->Attempt;
  SyncedStorageSerializer::Forms forms;
  {
    const std::lock_guard lock(object->Content());
    object->OnBeforeSave();
    object->InstallationId = attempt.WasSynced ? core_.InstallationId() : "";
    forms = SyncedStorageSerializer::Serialize(*object);
  }
  if (co_await IsUnchangedAsync(key, forms.Local, token).Anywhere()) {
    attempt.Outcomes[key] = Unchanged;
    if (!attempt.WasSynced || !IsUploadOwed(definition, *object, *operation)) co_return;
  } else {
    co_await WriteAsync(definition, forms.Local, token).Anywhere();
    attempt.DidWriteLocally = true;
    attempt.Outcomes[key] = SavedLocally;
  }
  core_.MarkPendingUpload(key);  // until the server has confirmed it
  if (attempt.WasSynced && !definition.LocalOnly) attempt.Rows.push_back({key, forms.Sequence, forms.Remote});
}

SharedTask<> StorageFlushWriter::WriteAsync(StorageObjectDefinition definition, std::string text,
                                            CancellationToken token) {
  const std::string& key = definition.Key;
  const SharedTask<> writing = core_.files.WriteTextAsync(key, text, definition.Encryption, token);
  co_await base::Settled(writing).Anywhere();
  if (const std::exception_ptr error = writing.Failure()) {
    if (MustPass(error)) std::rethrow_exception(error);
    const std::string message = "Failed to save to local storage for " + key;
    Log().Exception(error, message);
    core_.tracker.CriticalError("FailedToSaveLocal", base::MessageOf(error), false);
    throw FailedToSaveLocalError(message + ": " + base::MessageOf(error), definition, error);
  }
  core_.written.Set(key, text);
}

SharedTask<bool> StorageFlushWriter::IsUnchangedAsync(std::string key, std::string text, CancellationToken token) {
  if (core_.written.IsSame(key, text)) {
    ++metrics_.unchanged;
    co_return true;
  }
  if (!core_.files.Exists(key)) co_return false;
  const SharedTask<std::string> reading = core_.files.ReadTextAsync(key, token);
  co_await base::Settled(reading).Anywhere();
  if (reading.Failure()) {
    if (MustPass(reading.Failure())) std::rethrow_exception(reading.Failure());
    Log().Exception(reading.Failure(), "Failed to compare local storage for " + key);
    co_return false;
  }
  if (reading.Result() != text) co_return false;
  ++metrics_.unchangedOnDisk;
  core_.written.Set(key, text);
  co_return true;
}

// A file that did not change may still be news for the server.
bool StorageFlushWriter::IsUploadOwed(const StorageObjectDefinition& definition, IStorageObject& object,
                                      const FlushOperation& operation) {
  if (definition.LocalOnly) return false;
  if (operation.BackOff && operation.BackOff->RetryCount() > 0) return true;
  const bool isWanted = core_.dirty.IsDirty(definition.Type) || core_.owed.Contains(definition.Key);
  return isWanted && !core_.IsOnServer(definition.Key, object);
}

void StorageFlushWriter::HoldBackHeldKeys(FlushAttempt& attempt) {
  std::erase_if(attempt.Rows, [&](const SyncedStorageObject& row) {
    if (!core_.held.Contains(row.Key)) return false;
    attempt.Outcomes[row.Key] = SavedLocallyUploadPending;
    return true;
  });
}

void StorageFlushWriter::RecordFlushMetrics(double seconds) {
  metrics_.seconds += seconds;
  ++metrics_.flushes;
  const int rate = core_.settings.captureRate;
  if (!core_.settings.enableFlushMetrics || rate <= 0 || metrics_.flushes % rate != 0) return;
  Log().Info("Flush summary: total={}, avgMs={:.2f}, hashSkips={}, diskSkips={}", metrics_.flushes,
             metrics_.seconds * 1000 / metrics_.flushes, metrics_.unchanged, metrics_.unchangedOnDisk);
}

void StorageFlushWriter::Finish(FlushOperation& operation) {
  std::map<std::string, FlushKeyOutcome>& outcomes = operation.Attempt.Outcomes;
  for (const StorageType type : core_.adopted) {
    const auto outcome = outcomes.find(core_.types.Get(type).Key);
    if (outcome != outcomes.end() && outcome->second != Unchanged) outcome->second = ServerCopyAdopted;
  }
  operation.Result.Outcomes = outcomes;
  if (!IsSuccess(operation.Result.Status)) return;
  for (const StorageObjectRef& object : operation.Objects) {
    const auto version = operation.DirtyVersionsAtStart.find(object->Type());
    if (object->IsDeleted() || version == operation.DirtyVersionsAtStart.end()) continue;
    core_.dirty.ClearDirtyIfUnchanged(object->Type(), version->second);
  }
}

}  // namespace server
