#include "server/storage/StorageLoadOriginResolver.h"

#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectLoader.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::FreeTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

std::optional<LoadOrigin> StorageLoadOriginResolver::ResolveRecorded(const Definition& definition,
                                                                     IStorageObject& object) const {
  constexpr double patienceSeconds = 10;  // a more recent failure counts without asking again
  const LoadSource source = object.Notes().Source();
  if (source == LoadSource::Server) return LoadOrigin::Server;
  if (source == LoadSource::Local || !StorageObjectNotes::IsUntouchedDefault(object)) return LoadOrigin::Local;
  if (source == LoadSource::DefaultNoServerData || definition.LocalOnly) return LoadOrigin::DefaultNoServerData;
  if (source == LoadSource::DefaultRemoteFailedOnLoad && object.Notes().SecondsSinceRecorded() < patienceSeconds) {
    return LoadOrigin::DefaultRemoteFailed;
  }
  return core_.isSynced ? std::nullopt : std::optional(LoadOrigin::DefaultNotSyncedYet);
}

FreeTask<LoadOrigin> StorageLoadOriginResolver::CheckAgainstServerAsync(Definition definition, StorageObjectRef object,
                                                                        std::string userIdAtLoad, int versionAtLoad,
                                                                        Token token) {
  const auto rows = co_await copies_.ReadInTimeAsync(definition, "the load origin check", token);
  if (!rows) {
    // Keeps an origin that was settled in the meantime. If the storage has stopped, the server was not really asked.
    if (!ResolveRecorded(definition, *object))
      object->Notes().ReplaceIfUnresolved(LoadSource::DefaultRemoteFailedOnLoad);
    co_return LoadOrigin::DefaultRemoteFailed;
  }
  const auto adopt = [=, this](Token stop) {
    return AdoptIfStillCurrentAsync(definition, object, *rows, userIdAtLoad, versionAtLoad, stop);
  };
  const auto adopting = co_await base::Settled(runLocked_(adopt, token));
  const std::exception_ptr failure = adopting.Failure();
  if (!failure) co_return adopting.Result();
  token.ThrowIfCancelled();
  if (base::As<base::Cancelled>(failure) || base::As<StorageNotReadyException>(failure)) {
    Log().Warn("Storage stopped during the server check for {}; its default stays unresolved.", definition.Key);
    co_return LoadOrigin::DefaultRemoteFailed;
  }
  if (MustPass(failure)) std::rethrow_exception(failure);
  Log().Exception(failure, "Could not adopt the server row of " + definition.Key + "; its default stays unresolved");
  co_return LoadOrigin::DefaultRemoteFailed;
}

FreeTask<LoadOrigin> StorageLoadOriginResolver::AdoptIfStillCurrentAsync(Definition definition, StorageObjectRef object,
                                                                         ServerRows rows, std::string userIdAtLoad,
                                                                         int versionAtLoad, Token token) {
  constexpr LoadOrigin nothing = LoadOrigin::DefaultRemoteFailed;
  if (object->IsDeleted() || core_.UserId() != userIdAtLoad) co_return nothing;
  if (const auto settled = ResolveRecorded(definition, *object)) co_return *settled;  // settled in the meantime
  if (core_.cache.Find(definition.Type) != object) co_return nothing;
  if (core_.written.LocalContentVersion(definition.Key) != versionAtLoad) co_return nothing;
  const SyncedStorageObject* row = RowWithData(rows, definition.Key);
  if (!row) {
    object->Notes().Replace(LoadSource::DefaultNoServerData);
    co_return LoadOrigin::DefaultNoServerData;
  }
  co_return co_await AdoptAsync(definition, object, *row, token);
}

FreeTask<LoadOrigin> StorageLoadOriginResolver::AdoptAsync(Definition definition, StorageObjectRef object,
                                                           SyncedStorageObject row, Token token) {
  const StorageObjectRef copy = StorageObjectLoader::MaterializeServerRow(definition.Type, row);
  {
    const std::lock_guard lock(object->Content());
    copy->InstallationId = object->InstallationId;
  }
  co_await core_.WriteServerCopyAsync(definition, copy, token);
  {
    const std::lock_guard lock(object->Content());
    // The game has changed the object in the meantime: the next flush writes it and resolves the difference.
    if (!StorageObjectNotes::IsUntouchedDefault(*object)) co_return LoadOrigin::Local;
    SyncedStorageSerializer::RefreshCachedInstance(*object, *copy);
    core_.CountAdoption(*object);
    core_.dirty.ClearDirty(definition.Type);
  }
  object->Notes().Replace(LoadSource::Server);
  core_.ReportRemoteAdopted({definition.Type});
  co_return LoadOrigin::Server;
}

}  // namespace server
