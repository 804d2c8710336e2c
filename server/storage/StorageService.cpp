#include "server/storage/StorageService.h"

#include <algorithm>

#include "base/Letters.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

std::shared_ptr<StorageService> StorageService::Create(StorageNeeds needs) {
  const std::shared_ptr<StorageService> service(new StorageService(std::move(needs)));
  service->coalescer_ = std::make_shared<StorageFlushCoalescer>([weak = std::weak_ptr(service)] {
    const auto alive = weak.lock();
    if (!alive) throw base::ObjectDisposed("The storage has been disposed.");
    return alive->FlushThenDrainAsync(alive->WriteDirtyAsync({}), false);
  });
  return service;
}

StorageService::StorageService(StorageNeeds needs)
    : core_(std::move(needs)),
      guard_(core_, {.forgetAccount =
                         [this] {
                           {
                             const std::lock_guard lock(mutex_);
                             core_.isSynced = false;
                           }
                           core_.ForgetResolver();
                           decider_.ResetLogOnce();
                           core_.notices.Clear();
                         },
                     .invalidated =
                         [this](auto types) {
                           RaiseLater(onInvalidated_, std::move(types), "OnStorageInvalidated subscriber threw");
                         }}),
      loader_(core_),
      applier_(core_),
      decider_(core_, applier_),
      resolution_(core_, applier_, decider_),
      synchronizer_(core_, applier_, resolution_),
      upload_(core_, applier_, synchronizer_),
      retry_(core_, resolution_),
      copies_(core_, loader_, decider_),
      origins_(core_, copies_,
               [this](const auto& adopt, Token token) {
                 const auto run = [this, adopt](Token stop) {
                   guard_.EnsureLocalDataOwnedByCurrentUser();
                   return adopt(stop);
                 };
                 return RunAsync(run, std::move(token));
               }),
      writer_(core_, guard_, upload_, retry_,
              [this](auto objects, auto user) { UploadLater(std::move(objects), std::move(user)); }),
      drain_(core_, *this) {
  lock_ = MakeLock();
}

// ---- loading ----

// If the object is already loaded, returns it at once, even during a synchronization.
FreeTask<StorageObjectRef> StorageService::LoadAsync(StorageType type, Token token) {
  token.ThrowIfCancelled();
  core_.types.Get(type);  // throws for unregistered classes in every state
  ThrowIfShutDown();
  const std::string user = core_.UserId();
  const bool isOurs = user.empty() || guard_.IsVerified(user);
  const Ref live = isOurs ? core_.cache.Find(type) : nullptr;
  if (live && !live->IsDeleted()) co_return live;
  co_return co_await LoadInTurnAsync(type, token);
}

FreeTask<StorageObjectRef> StorageService::LoadInTurnAsync(StorageType type, Token token) {
  const StorageObjectDefinition definition = core_.types.Get(type);
  const auto load = [this, definition, user = core_.UserId()](Token stop) {
    ThrowIfAccountChanged(user);
    guard_.EnsureLocalDataOwnedByCurrentUser();
    return loader_.LoadThroughCacheAsync(definition, stop);
  };
  co_return co_await RunAsync(load, token);
}

FreeTask<LoadResult<IStorageObject>> StorageService::LoadWithOriginAsync(StorageType type, Token token) {
  const StorageObjectRef object = co_await LoadInTurnAsync(type, token);
  const std::string user = core_.UserId();  // may have changed during the wait
  const StorageObjectDefinition definition = core_.types.Get(type);
  const int version = core_.written.LocalContentVersion(definition.Key);
  std::optional<LoadOrigin> origin = origins_.ResolveRecorded(definition, *object);
  if (!origin) {
    origin = co_await origins_.CheckAgainstServerAsync(definition, object, user, version, token);
  }
  co_return {.Object = object,
             .Origin = *origin,
             .Status = object->Notes().Status(),
             .IsConfirmedByServer = StorageAncestorHash::LocalUnchanged(*object)};
}

FreeTask<> StorageService::LoadManyAsync(std::vector<StorageType> types, Token token) {
  std::vector<StorageObjectDefinition> definitions;
  for (const StorageType type : types) definitions.push_back(core_.types.Get(type));
  const auto load = [this, definitions, user = core_.UserId()](Token stop) {
    ThrowIfAccountChanged(user);
    guard_.EnsureLocalDataOwnedByCurrentUser();
    return loader_.LoadMissingAsync(definitions, stop);
  };
  co_await RunAsync(load, token);
}

// ---- marks ----

void StorageService::CheckForMark(StorageType type) const {
  core_.types.Get(type);
  if (!core_.settings.enableObjectCache) {
    throw base::InvalidOperation("Dirty tracking requires object cache to be enabled (EnableObjectCache = true).");
  }
  guard_.ThrowIfInvalidating();
}

void StorageService::MarkDirty(StorageType type) {
  ThrowIfShutDown();
  CheckForMark(type);
  core_.dirty.SetDirty(type);
}

void StorageService::MarkDirty(const Ref& object) {
  if (!object) throw base::ArgumentNullError("obj");
  ThrowIfShutDown();
  const StorageType type = object->Type();
  if (object->IsDeleted()) throw base::InvalidOperation("Cannot mark deleted object as dirty: " + type.Name());
  StorageServerCopies::RejectWrite(*object, "MarkDirty");
  CheckForMark(type);
  const Ref live = core_.cache.Find(type);
  if (live && live != object) {
    throw base::InvalidOperation("Cannot mark object as dirty: supplied instance is not the cached instance for type " +
                                 type.Name());
  }
  core_.dirty.SetDirty(type);
}

MarkDirtyStatus StorageService::TryMarkDirty(StorageType type) {
  if (!core_.types.Find(type)) return MarkDirtyStatus::NotRegistered;
  if (!core_.settings.enableObjectCache) return MarkDirtyStatus::CacheDisabled;
  try {
    ThrowIfShutDown();
    guard_.ThrowIfInvalidating();
  } catch (const StorageNotReadyException& error) {
    return error.Reason == StorageNotReadyReason::Wiping ? MarkDirtyStatus::Wiping : MarkDirtyStatus::ShutDown;
  }
  const Ref live = core_.cache.Find(type);
  if (!live) return MarkDirtyStatus::NotLoaded;
  if (live->IsDeleted()) return MarkDirtyStatus::Deleted;
  core_.dirty.SetDirty(type);
  return MarkDirtyStatus::Marked;
}

// ---- flushes ----

void StorageService::CheckForFlush(const Ref& object) const {
  if (object->IsDeleted()) throw base::InvalidOperation("Cannot flush deleted object: " + object->Type().Name());
  core_.types.Get(object->Type());
}

FreeTask<FlushResult> StorageService::Flush(Ref object, Token token) {
  if (!object) throw base::ArgumentNullError("obj");
  CheckForFlush(object);
  StorageServerCopies::RejectWrite(*object, "Flush");
  return FlushObjectsAsync({std::move(object)}, std::move(token));
}

FreeTask<FlushResult> StorageService::FlushMany(std::vector<Ref> objects, Token token) {
  if (objects.empty()) throw base::ArgumentError("Can not flush an empty array of objects", "objects");
  if (objects.size() > mostAtOnce && !core_.settings.enableFlushBatching) {
    throw base::ArgumentError(base::Format("Can not flush more than {} objects at once", mostAtOnce), "objects");
  }
  for (const Ref& object : objects) {
    if (!object) throw base::ArgumentNullError("objects", "Cannot flush a null storage object.");
    CheckForFlush(object);
  }
  for (const Ref& object : objects) StorageServerCopies::RejectWrite(*object, "FlushMany");
  return FlushObjectsAsync(std::move(objects), std::move(token));
}

FreeTask<FlushResult> StorageService::FlushObjectsAsync(std::vector<Ref> objects, Token token) {
  const SharedTask<FlushResult> writing =
      FlushBatchesAsync(objects, core_.dirty.Snapshot(), mostAtOnce, std::move(token));
  {
    const std::lock_guard lock(mutex_);
    flushing_ = writing;
  }
  const SharedTask<FlushResult> flushing = FlushThenDrainAsync(writing);
  const bool isLocal =
      std::ranges::all_of(objects, [this](const Ref& object) { return core_.types.Get(object->Type()).LocalOnly; });
  return isLocal ? SavedOrFlushedAsync(std::move(objects), flushing) : flushing;
}

FreeTask<FlushResult> StorageService::SavedOrFlushedAsync(std::vector<Ref> objects, SharedTask<FlushResult> flushing) {
  const auto early = core_.early.Want(objects);
  const base::AnySharedTask first = co_await base::FirstOf({flushing, early->isSaved.Task()});
  if (first == flushing) co_return flushing.Result();
  FlushResult saved{.Status = FlushStatus::SuccessLocalOnly};
  for (const Ref& object : objects) saved.Outcomes[core_.types.Get(object->Type()).Key] = FlushKeyOutcome::SavedLocally;
  co_return saved;
}

FreeTask<FlushResult> StorageService::FlushBatchAsync(FlushOperationRef operation, Token token) {
  std::vector<StorageFlushOutcomes::Requested> requested;
  for (const Ref& object : operation->Objects) requested.push_back({core_.types.Get(object->Type()).Key, object});
  operation->Outcomes.emplace(std::move(requested));
  const auto flush = [this, operation](Token stop) { return writer_.FlushInternalWithResult(operation, stop); };
  co_return co_await RunAsync(flush, token);
}

FreeTask<FlushResult> StorageService::FlushThenDrainAsync(SharedTask<FlushResult> writing, bool waits) {
  co_await base::Settled(writing);
  const SharedTask<> draining = DrainNoticesAsync();
  if (waits) co_await draining;
  co_return writing.Result();
}

// Returns the worst of several results.
static int GetFlushStatusSeverity(FlushStatus status) {
  return status == FlushStatus::Skipped                 ? -1
         : status < FlushStatus::LocalSavedRemoteFailed ? 0
                                                        : static_cast<int>(status);
}
static FlushResult MergeFlushResults(FlushResult first, const FlushResult& next) {
  auto outcomes = StorageFlushOutcomes::Combine(first.Outcomes, next.Outcomes);
  FlushResult& worst =
      GetFlushStatusSeverity(first.Status) < GetFlushStatusSeverity(next.Status) ? first = next : first;
  worst.Outcomes = std::move(outcomes);
  return worst;
}

FreeTask<FlushResult> StorageService::FlushBatchesAsync(std::vector<Ref> objects,
                                                        StorageDirtyTracker::Versions versions, std::size_t most,
                                                        Token token) {
  const std::string user = core_.UserId();
  const int adoptions = core_.adoptions;
  const std::shared_ptr<const void> early = core_.early.Want(objects);
  FlushResult all{.Status = FlushStatus::Skipped};
  std::exception_ptr unsaved;
  for (auto at = objects.begin(); at != objects.end();) {
    const auto end = at + std::min(static_cast<std::ptrdiff_t>(most), objects.end() - at);
    const auto operation = std::make_shared<FlushOperation>(std::vector<Ref>(at, end), versions, user, adoptions);
    try {
      all = MergeFlushResults(std::move(all), co_await FlushBatchAsync(operation, token));
    } catch (...) {
      if (std::current_exception() != operation->Unsaved) throw;
      if (!unsaved) unsaved = operation->Unsaved;  // continue with the other objects
    }
    at = end;
  }
  if (unsaved) std::rethrow_exception(unsaved);
  co_return all;
}

FreeTask<FlushResult> StorageService::FlushDirty(Token token) {
  return FlushThenDrainAsync(WriteDirtyAsync(std::move(token)));
}

FreeTask<> StorageService::WaitForLoadsAsync(Token token) {
  const auto isAbsent = [this](const auto& one) { return !core_.cache.Find(one.first); };
  if (std::ranges::none_of(core_.dirty.Snapshot(), isAbsent)) co_return;
  core_.early.WantDirty();  // saves the other objects in the meantime
  co_await RunAsync([](const Token&) { return base::AllOf({}); }, token, false);
}

FreeTask<FlushResult> StorageService::WriteDirtyAsync(Token token) {
  co_await LockWhenReadyAsync(token);
  co_await WaitForLoadsAsync(token);
  const StorageDirtyTracker::Versions versions = core_.dirty.Snapshot();
  std::vector<Ref> objects;
  FlushResult dropped{.Status = FlushStatus::Skipped};
  for (const auto& [type, version] : versions) {
    const Ref live = core_.cache.Find(type);
    if (live && !live->IsDeleted()) {
      objects.push_back(live);
      continue;
    }
    core_.dirty.ClearDirtyIfUnchanged(type, version);
    Log().Warn("Skipping dirty flush for {}: {}.", type.Name(),
               live ? "cached instance is deleted" : "type is not present in the object cache");
    dropped.Outcomes[core_.types.Get(type).Key] =
        live ? FlushKeyOutcome::SkippedDeleted : FlushKeyOutcome::SkippedNotCached;
  }
  std::ranges::sort(objects, {}, [](const Ref& object) { return object->Type().Name(); });
  const std::size_t most = core_.settings.enableFlushBatching ? mostAtOnce : 1;
  co_return MergeFlushResults(co_await FlushBatchesAsync(std::move(objects), versions, most, token), dropped);
}

FreeTask<FlushResult> StorageService::FlushDirtyNow() {
  ThrowIfShutDown();
  core_.early.WantDirty();  // in case this call joins a flush under way
  // A resolver that joined the current flush would wait for itself. Its call runs alone instead, and fails at once.
  return HoldsLock() ? coalescer_->FlushAloneAsync() : coalescer_->FlushDirtyNow();
}

void StorageService::UploadLater(std::vector<Ref> objects, std::string ownerUserId) {
  const auto outside = base::OutsideAllFlows();  // the calling flush holds the lock
  sdk::Forget(FlushOwedAsync(std::move(objects), std::move(ownerUserId)));
}

FreeTask<> StorageService::FlushOwedAsync(std::vector<Ref> owed, std::string ownerUserId) {
  co_await base::OnWorker();
  const bool isOurs = core_.UserId() == ownerUserId;
  if (std::erase_if(owed, [isOurs](const Ref& object) { return !isOurs || object->IsDeleted(); }) > 0) {
    Log().Info("Skipped uploading a save that raced the sync: the account changed or the object was deleted since.");
  }
  if (owed.empty()) co_return;
  const auto operation = std::make_shared<FlushOperation>(std::move(owed));
  operation->OwnerUserId = std::move(ownerUserId);
  operation->AdoptionsAtStart = core_.adoptions;
  const auto flushing = co_await base::Settled(FlushThenDrainAsync(FlushBatchAsync(operation, {})));
  if (!flushing.Failure()) co_return;
  Log().Warn("Uploading a save that raced the sync failed; it stays owed for the next flush or sync. Error: {}",
             base::MessageOf(flushing.Failure()));
}

bool StorageService::HasUnsyncedChanges() {
  const auto isSynced = [this](const auto& one) {
    const StorageObjectDefinition* definition = core_.types.Find(one.first);
    return !definition || !definition->LocalOnly;
  };
  return !core_.owed.IsEmpty() || std::ranges::any_of(core_.dirty.Snapshot(), isSynced);
}

FreeTask<> StorageService::UploadBeforeLogoutAsync(Token token) {
  SharedTask<> synchronizing;
  base::AnySharedTask saving;
  {
    const std::lock_guard lock(mutex_);
    synchronizing = synchronizing_;
    saving = flushing_;
  }
  // Waits for the latest synchronization, at most until the storage is synchronized or the token is cancelled.
  if (synchronizing) co_await base::FirstOf({synchronizing, WaitUntilSyncedAsync(token)});
  // Waits for the latest flush, whose objects get marked as pending only once it has the lock.
  if (saving) co_await base::EndsWithin(saving, -1, token);
  if (!IsSynced()) co_return;
  const auto flushing = co_await base::Settled(FlushDirty(token));
  token.ThrowIfCancelled();
  if (flushing.WasCancelled()) std::rethrow_exception(flushing.Failure());  // the storage was shut down in the meantime
  if (flushing.Failure()) {
    Log().Warn("Pre-logout FlushDirty failed; still uploading the pending saves. Error: {}",
               base::MessageOf(flushing.Failure()));
  }
  co_await drain_.TryDrainPendingUploadsAsync(true, token);
}

// ---- the server's data ----

FreeTask<IStorageService::Objects> StorageService::GetObjectsAsync(std::vector<StorageType> types, bool persist,
                                                                   bool createDefaultIfMissing, Token token) {
  ThrowIfNotSynced();
  for (const StorageType type : types) core_.types.Get(type);  // throws for unregistered classes without waiting
  const auto read = [=, this, user = core_.UserId()](Token stop) {
    ThrowIfAccountChanged(user);
    ThrowIfNotSynced();  // the synchronization that it has waited for may have failed
    if (persist) guard_.EnsureLocalDataOwnedByCurrentUser();
    return copies_.ReadAsync(types, persist, createDefaultIfMissing, stop);
  };
  co_return co_await RunAsync(read, token, persist);
}

FreeTask<IStorageService::Objects> StorageService::GetRemoteObjectsAsync(std::string sessionToken,
                                                                         std::vector<StorageType> types,
                                                                         bool createDefaultIfMissing, Token token) {
  if (base::IsBlank(sessionToken)) throw base::ArgumentNullError("sessionToken");
  core_.Client();
  for (const StorageType type : types) core_.types.Get(type);
  ThrowIfShutDown();  // no need to wait for the lock: this reads nothing from the device
  co_return co_await copies_.ReadForeignAsync(sessionToken, types, createDefaultIfMissing, token);
}

FreeTask<StorageObjectRef> StorageService::FetchRemoteAsync(StorageType type, Token token) {
  ThrowIfNotSynced();
  copies_.CheckFetch(type);
  return copies_.FetchAsync(type, std::move(token));
}

FreeTask<AdoptOutcome> StorageService::AdoptRemoteAsync(Ref preview, Token token) {
  copies_.CheckPreview(preview);
  AcquireRwLock();
  return AdoptInTurnAsync(std::move(preview), std::move(token));
}

FreeTask<AdoptOutcome> StorageService::AdoptInTurnAsync(Ref preview, Token token) {
  const auto adopt = [this, preview](Token stop) {
    guard_.EnsureLocalDataOwnedByCurrentUser();
    return copies_.AdoptAsync(preview, stop);
  };
  co_return co_await RunAsync(adopt, token);
}

}  // namespace server
