#include "server/storage/StorageServerCopies.h"

#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

FreeTask<ServerRows> StorageServerCopies::ReadRowsAsync(std::vector<StorageType> types,
                                                        std::optional<std::string> sessionToken, Token token) {
  std::set<std::string> keys;
  for (const StorageType type : types) keys.insert(core_.types.Get(type).Key);
  if (keys.empty()) co_return {};
  co_return co_await core_.Client().GetObjectsAsync({keys.begin(), keys.end()}, token, sessionToken);
}

FreeTask<IStorageService::Objects> StorageServerCopies::ReadAsync(std::vector<StorageType> types, bool persist,
                                                                  bool createDefaultIfMissing, Token token) {
  const SharedTask<ServerRows> reading = ReadRowsAsync(types, {}, token);
  co_await core_.early.SettledAsync(reading, token);
  const ServerRows rows = reading.Result();
  Objects objects;
  for (const StorageType type : types) {
    const Definition definition = core_.types.Get(type);
    const SyncedStorageObject* row = RowWithData(rows, definition.Key);
    if (!row && !createDefaultIfMissing) {
      throw base::FileNotFound("No cloud object found for type " + type.Name());
    }
    StorageObjectRef& object = objects[type];
    try {
      if (row) object = StorageObjectLoader::MaterializeServerRow(type, *row);
    } catch (...) {
      if (!createDefaultIfMissing || MustPass(std::current_exception())) throw;
    }
  }
  // All rows have been read, so from here on the device's data may change.
  std::map<StorageType, SharedTask<StorageObjectRef>> taking;
  for (auto& [type, object] : objects) {
    const Definition definition = core_.types.Get(type);
    if (!object) {
      object = CreateMissing(definition, persist);
      // A row that this build cannot read must be checked before anything is uploaded.
      if (RowWithData(rows, definition.Key)) object->Notes().Replace(LoadSource::DefaultRemoteFailedOnLoad);
    } else if (persist) {
      taking[type] = TakeOverAsync(definition, object, token);
    }
  }
  for (const auto& [type, one] : taking) {
    co_await base::Settled(one);
    if (one.HasSucceeded()) one.Result()->Notes().Record(LoadSource::Server, LoadStatus::Success);
  }
  for (const auto& [type, one] : taking) objects[type] = one.Result();
  co_return objects;
}

// Creates a default object. It becomes the live instance, unless the device has a copy of its own.
StorageObjectRef StorageServerCopies::CreateMissing(const Definition& definition, bool persist) {
  const StorageObjectRef object = StorageObjectLoader::CreateDefaultObject(definition.Type);
  const bool hasCopy = core_.cache.Find(definition.Type) || core_.files.Exists(definition.Key);
  if (persist && !hasCopy) core_.cache.Set(definition.Type, object);
  return object;
}

FreeTask<StorageObjectRef> StorageServerCopies::TakeOverAsync(Definition definition, StorageObjectRef copy,
                                                              Token token) {
  StorageObjectRef live = core_.cache.Find(definition.Type);
  if (live) {
    const std::lock_guard lock(live->Content());
    copy->InstallationId = live->InstallationId;
  }
  co_await core_.WriteServerCopyAsync(definition, copy, token);
  core_.dirty.ClearDirty(definition.Type);
  if (live) {
    const std::lock_guard lock(live->Content());
    SyncedStorageSerializer::RefreshCachedInstance(*live, *copy);
    core_.CountAdoption(*live);
  } else {
    core_.cache.Set(definition.Type, live = copy);
  }
  live->Notes().Replace(LoadSource::Server);
  co_return live;
}

FreeTask<IStorageService::Objects> StorageServerCopies::ReadForeignAsync(std::string sessionToken,
                                                                         std::vector<StorageType> types,
                                                                         bool createDefaultIfMissing, Token token) {
  const ServerRows rows = co_await ReadRowsAsync(types, sessionToken, token);
  Objects objects;
  for (const StorageType type : types) {
    const SyncedStorageObject* row = RowWithData(rows, core_.types.Get(type).Key);
    if (!row && !createDefaultIfMissing) {
      throw base::FileNotFound("No cloud object found for type " + type.Name());
    }
    try {
      objects[type] = row ? SyncedStorageSerializer::Deserialize(type, row->Data) : type.Create();
    } catch (...) {
      if (!createDefaultIfMissing || MustPass(std::current_exception())) throw;
      objects[type] = type.Create();
    }
    objects[type]->Notes().IsOfAnotherAccount = true;
  }
  co_return objects;
}

// ---- previews ----

void StorageServerCopies::CheckFetch(StorageType type) const {
  if (!core_.types.Get(type).LocalOnly) return;
  throw base::InvalidOperation(type.Name() + " is local-only: the server holds nothing for it.");
}

FreeTask<StorageObjectRef> StorageServerCopies::FetchAsync(StorageType type, Token token) {
  const Definition definition = core_.types.Get(type);
  const std::string user = core_.UserId();
  const ServerRows rows = co_await core_.Client().GetObjectsAsync({definition.Key}, token);
  const SyncedStorageObject* row = RowWithData(rows, definition.Key);
  if (!row) co_return nullptr;
  const StorageObjectRef preview = StorageObjectLoader::MaterializeServerRow(type, *row);
  preview->Notes().SetPreview({*row, user});
  co_return preview;
}

void StorageServerCopies::RejectWrite(IStorageObject& object, const std::string& operation) {
  const std::string type = object.Type().Name();
  if (object.Notes().Preview()) {
    throw base::InvalidOperation("Cannot " + operation + " a preview from FetchRemoteAsync (" + type +
                                 "): adopt it with AdoptRemoteAsync, or load this device's copy with LoadAsync.");
  }
  if (!object.Notes().IsOfAnotherAccount) return;
  Log().Warn(
      "{} of a GetRemoteObjectsAsync or GetPublicUserObject* result ({}): it holds another account's or player's data, "
      "which this write puts in the current account. Load the current copy with LoadAsync instead.",
      operation, type);
}

void StorageServerCopies::CheckPreview(const StorageObjectRef& preview) const {
  if (!preview) throw base::ArgumentNullError("preview");
  const auto seen = preview->Notes().Preview();
  if (!seen) {
    throw base::InvalidOperation("Only a preview from FetchRemoteAsync can be adopted (" + preview->Type().Name() +
                                 ").");
  }
  if (seen->UserId != core_.UserId()) {
    throw base::InvalidOperation("This preview was fetched for another account: fetch it again.");
  }
}

FreeTask<StorageObjectRef> StorageServerCopies::ReadCurrentCopyAsync(Definition definition, Token token) {
  if (StorageObjectRef live = core_.cache.Find(definition.Type)) co_return live;
  co_return co_await loader_.LoadFileAsync(definition, token);
}

FreeTask<AdoptOutcome> StorageServerCopies::AdoptAsync(StorageObjectRef preview, Token token) {
  const Definition definition = core_.types.Get(preview->Type());
  const std::string& key = definition.Key;
  const auto seen = *preview->Notes().Preview();
  if (seen.UserId != core_.UserId()) {
    Log().Warn("The preview of {} was fetched for another account: nothing was adopted.", key);
    co_return AdoptOutcome::AccountChanged;
  }
  const auto reading = ReadInTimeAsync(definition, "the adoption", token);
  co_await core_.early.SettledAsync(reading, token);
  const std::optional<ServerRows> rows = reading.Result();
  if (!rows) co_return AdoptOutcome::ReadFailed;
  const SyncedStorageObject* row = RowWithData(*rows, key);
  if (!row || row->Sequence != seen.Row.Sequence || row->UpdatedAtUnix != seen.Row.UpdatedAtUnix) {
    Log().Info("The server copy of {} changed since it was fetched: fetch it again.", key);
    co_return AdoptOutcome::ServerChanged;
  }
  StorageObjectRef local;
  if (decider_.TryGetWriteGuard()) local = co_await ReadCurrentCopyAsync(definition, token);
  const bool isNothing = !local || StorageObjectNotes::IsUntouchedDefault(*local);
  const auto guard = isNothing ? WriteGuardAnswer::Allowed : decider_.Ask(*preview, *local, key);
  if (guard == WriteGuardAnswer::Threw) co_return AdoptOutcome::WriteGuardFailed;
  if (guard == WriteGuardAnswer::Refused) {
    Log().Info("IStorageWriteGuard kept the local copy of {}: the server copy was not adopted.", key);
    co_return AdoptOutcome::KeptByWriteGuard;
  }
  const StorageObjectRef copy = StorageObjectLoader::MaterializeServerRow(definition.Type, *row);
  const auto taking = co_await base::Settled(TakeOverAsync(definition, copy, token));
  if (!taking.Failure()) {
    core_.ReportRemoteAdopted({definition.Type});
    co_return AdoptOutcome::Adopted;
  }
  if (MustPass(taking.Failure())) std::rethrow_exception(taking.Failure());
  Log().Warn("Could not write the adopted server copy of {}; the local copy was kept. {}", key,
             base::Describe(taking.Failure()));
  co_return AdoptOutcome::SaveFailed;
}

FreeTask<std::optional<ServerRows>> StorageServerCopies::ReadInTimeAsync(Definition definition, std::string purpose,
                                                                         Token token) {
  constexpr std::int64_t limitMs = 10000;
  const base::CancellationSource stop({token});
  stop.CancelAfter(limitMs);
  const auto reading = co_await base::Settled(core_.Client().GetObjectsAsync({definition.Key}, stop.Token()));
  token.ThrowIfCancelled();
  if (reading.HasSucceeded()) co_return reading.Result();
  if (stop.IsCancelled()) {
    Log().Warn("Reading {} for {} timed out after {} s.", definition.Key, purpose, limitMs / 1000);
  } else if (MustPass(reading.Failure())) {
    std::rethrow_exception(reading.Failure());  // cancelled at the end of the program
  } else {
    Log().Exception(reading.Failure(), "Could not read " + definition.Key + " for " + purpose);
  }
  co_return std::nullopt;
}

}  // namespace server
