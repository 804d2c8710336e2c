#include "server/storage/StorageObjectLoader.h"

#include "base/Letters.h"
#include "base/Time.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::CancellationToken;
using base::FreeTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

void StorageObjectLoader::RunOnLoaded(IStorageObject& object) {
  const std::lock_guard lock(object.Content());
  object.OnLoaded();
}

static int MillisecondsSince(double start) { return static_cast<int>((base::Uptime() - start) * 1000); }

FreeTask<StorageObjectRef> StorageObjectLoader::LoadThroughCacheAsync(Definition definition, CancellationToken token) {
  if (StorageObjectRef live = core_.cache.Find(definition.Type); live && !live->IsDeleted()) co_return live;
  const auto loading = co_await base::Settled(LoadNewAsync(definition, nullptr, token));
  if (loading.HasFailed()) {
    Log().Error("Failed to load object {}: {}", definition.Type.Name(), base::MessageOf(loading.Failure()));
  }
  co_return loading.Result();
}

FreeTask<> StorageObjectLoader::LoadMissingAsync(std::vector<Definition> definitions, CancellationToken token) {
  std::erase_if(definitions, [this](const Definition& one) {
    return one.LocalOnly || core_.cache.Find(one.Type) || core_.files.Exists(one.Key);
  });
  if (definitions.size() < 2 || !core_.isSynced) co_return;
  std::vector<std::string> keys;
  for (const Definition& one : definitions) keys.push_back(one.Key);
  const auto reading = co_await base::Settled(ReadRowsAsync(keys, token));
  if (reading.HasFailed()) co_return;  // the load of each object asks again, and reports the failure
  for (const Definition& one : definitions) co_await base::Settled(LoadNewAsync(one, reading.Result(), token));
}

FreeTask<StorageObjectRef> StorageObjectLoader::LoadNewAsync(Definition definition, Rows rows,
                                                             CancellationToken token) {
  const std::string& key = definition.Key;
  const double start = base::Uptime();
  const Outcome file = co_await TryFileAsync(definition, token);
  StorageObjectRef object = file.object;
  Outcome row;
  if (!object && !definition.LocalOnly && core_.isSynced) {
    row = co_await TryServerAsync(definition, rows, token);
    object = row.object;
    if (object) {
      const auto status = file.isDamaged ? LoadStatus::LocalCorruptedRecoveredFromRemote : LoadStatus::Success;
      object->Notes().Record(LoadSource::Server, status);
      Log().Info("Data for {} recovered from remote storage{}", key, file.isDamaged ? " due to local corruption" : "");
      core_.tracker.NotifyReadResult(key, MillisecondsSince(start), row.size, false, true);
    }
  }
  if (!object) {
    object = CreateDefaultObject(definition.Type);
    core_.inDoubt.Clear(key);  // uploads of a lost copy do not count for a new object
    core_.inDoubt.ForgetLate(key);
    const LoadSource source = definition.LocalOnly || row.hasNoRow ? LoadSource::DefaultNoServerData
                              : row.hasFailed                      ? LoadSource::DefaultRemoteFailedOnLoad
                                                                   : LoadSource::DefaultUnresolved;
    object->Notes().Record(
        source, file.isDamaged ? LoadStatus::LocalCorruptedRemoteFailedUsingDefault : LoadStatus::NoDataUsingDefault);
    Log().Info("No valid data for {}, creating default.", key);
    core_.tracker.NotifyReadResult(key, MillisecondsSince(start), 0, !file.isDamaged, !file.isDamaged);
  }
  token.ThrowIfCancelled();
  core_.cache.Set(definition.Type, object);
  co_return object;
}

FreeTask<StorageObjectRef> StorageObjectLoader::LoadFileAsync(Definition definition, CancellationToken token) {
  const double start = base::Uptime();
  const auto loading = co_await base::Settled(TryFileAsync(definition, token));
  if (MustPass(loading.Failure())) std::rethrow_exception(loading.Failure());
  if (loading.Failure()) co_return nullptr;
  const Outcome file = loading.Result();
  if (file.isDamaged) core_.tracker.NotifyReadResult(definition.Key, MillisecondsSince(start), 0, false, false);
  co_return file.object;
}

FreeTask<StorageObjectLoader::Outcome> StorageObjectLoader::TryFileAsync(Definition definition,
                                                                         CancellationToken token) {
  const std::string& key = definition.Key;
  const double start = base::Uptime();
  if (!core_.files.Exists(key)) co_return {};
  const auto reading = co_await base::Settled(core_.files.ReadTextAsync(key, token));
  std::exception_ptr failure = reading.Failure();
  if (!failure) {
    const std::string text = reading.Result();
    if (base::IsBlank(text)) co_return {};
    try {
      using enum SyncedStorageSerializer::Damage;
      StorageObjectRef object = SyncedStorageSerializer::DeserializeLocalSave(
          definition.Type, text, definition.LocalOnly ? IsLeftOut : Throws);
      RunOnLoaded(*object);
      core_.written.Set(key, text);
      Log().Info("Local data for {} loaded successfully", key);
      const int size = static_cast<int>(base::Utf16Length(text));
      core_.tracker.NotifyReadResult(key, MillisecondsSince(start), size, false, true);
      object->Notes().Record(LoadSource::Local, LoadStatus::Success);
      co_return {.object = object};
    } catch (...) {
      failure = std::current_exception();
    }
  }
  if (MustPass(failure)) std::rethrow_exception(failure);
  const bool isReadable = !base::As<base::IoError>(failure) && !base::As<base::TimeoutError>(failure);
  if (isReadable) {
    Log().Exception(failure, "Failed to load local data for " + key + ", will try remote");
    co_return {.isDamaged = true};
  }
  Log().Exception(failure, "Unrecoverable I/O error loading local data for " + key);
  core_.tracker.NotifyReadResult(key, MillisecondsSince(start), 0, false, false);
  core_.tracker.NotifyCriticalError("UnrecoverableLocalError", base::MessageOf(failure), base::Describe(failure),
                                    false);
  throw base::InvalidOperation("Unrecoverable I/O error: " + base::MessageOf(failure), failure);
}

FreeTask<StorageObjectLoader::Rows> StorageObjectLoader::ReadRowsAsync(std::vector<std::string> keys,
                                                                       CancellationToken token) {
  const auto reading = core_.ClientFor(core_.Account()).GetObjectsAsync(std::move(keys), token);
  co_await core_.early.SettledAsync(reading, token);
  co_return std::make_shared<const ServerRows>(reading.Result());
}

FreeTask<StorageObjectLoader::Outcome> StorageObjectLoader::TryServerAsync(Definition definition, Rows rows,
                                                                           CancellationToken token) {
  const std::string& key = definition.Key;
  std::exception_ptr failure;
  try {
    if (!rows) rows = co_await ReadRowsAsync({key}, token);
    const SyncedStorageObject* row = RowWithData(*rows, key);
    if (!row) co_return {.hasNoRow = true};
    StorageObjectRef object = MaterializeServerRow(definition.Type, *row);
    const auto writing = co_await base::Settled(core_.WriteServerCopyAsync(definition, object, token));
    if (MustPass(writing.Failure())) std::rethrow_exception(writing.Failure());
    if (writing.Failure()) {
      Log().Exception(writing.Failure(), "Failed to write recovered data to local storage for " + key);
    }
    co_return {.object = object, .size = static_cast<int>(base::Utf16Length(row->Data))};
  } catch (...) {
    failure = std::current_exception();
  }
  if (MustPass(failure)) std::rethrow_exception(failure);
  Log().Exception(failure, "Failed to load remote data for " + key);
  co_return {.hasFailed = true};
}

StorageObjectRef StorageObjectLoader::CreateDefaultObject(StorageType type) {
  StorageObjectRef object = type.Create();
  object->SetSequence(1);
  RunOnLoaded(*object);
  StorageObjectNotes::RememberDefault(*object);
  object->Notes().Record(LoadSource::DefaultUnresolved, LoadStatus::NoDataUsingDefault);
  return object;
}

StorageObjectRef StorageObjectLoader::MaterializeServerRow(StorageType type, const SyncedStorageObject& row) {
  StorageObjectRef object = SyncedStorageSerializer::Deserialize(type, row.Data);
  object->SetSequence(row.Sequence + 1);
  // Computed before OnLoaded, whose changes the server does not have.
  object->AncestorHash = StorageAncestorHash::Compute(*object);
  RunOnLoaded(*object);
  return object;
}

}  // namespace server
