#pragma once
#include "sdk/core/ReaderWriterLockExecutor.h"
#include "server/core/session/IUnsyncedChangesSource.h"
#include "server/storage/IAutomaticFlushNotifier.h"
#include "server/storage/StorageLoadOriginResolver.h"
#include "server/storage/StorageObjectLoader.h"
#include "server/storage/StorageOwnershipGuard.h"
#include "server/storage/sync/StorageFlushCoalescer.h"
#include "server/storage/sync/StorageFlushWriter.h"
#include "server/storage/sync/StoragePendingUploadDrain.h"

namespace server {

// The synced storage. All work on stored data runs under one lock, on background threads: one load, flush or
// synchronization at a time. Each kind of work has a class of its own. This class connects them, and owns the lock: a
// logout removes the lock, and the next sign-in creates a new one.
class StorageService : public IStorageService,
                       public IUnsyncedChangesSource,
                       public IAutomaticFlushNotifier,
                       public std::enable_shared_from_this<StorageService> {
 public:
  using Token = base::CancellationToken;
  using Ref = StorageObjectRef;
  using IStorageService::LoadAsync;
  using IStorageService::LoadWithOriginAsync;
  using IStorageService::MarkDirty;
  using IStorageService::TryMarkDirty;

  static std::shared_ptr<StorageService> Create(StorageNeeds needs);

  bool IsSynced() const override { return core_.isSynced; }
  std::uint64_t AddOnSynced(std::function<void()> handler) override;
  void RemoveOnSynced(std::uint64_t number) override { onSynced_.Remove(number); }
  base::SharedEvent<OnStorageInvalidatedDelegate>& OnStorageInvalidated() override { return onInvalidated_; }
  base::FreeTask<> SynchronizeAsync(Token token) override;
  base::FreeTask<> EnsureSyncedAsync(Token token) override;
  base::FreeTask<SyncWaitResult> WaitUntilSyncedAsync(Token token) override;
  base::FreeTask<> ShutdownAsync(bool clearData) override;

  void Dispose() override;

  // A logout removes the subscribers of OnSyncFailed and OnRemoteDataAdopted, like those of all events of
  // IStorageService.
  base::SharedEvent<void(std::exception_ptr)>& OnSyncFailed() { return onSyncFailed_; }
  // Live instances have received the server's data.
  TypesEvent& OnRemoteDataAdopted() { return core_.onRemoteDataAdopted; }
  // Raised before dirty objects are written because the game goes to the background or ends, on the thread that notices
  // this. Its subscribers stay after a logout.
  base::SharedEvent<void()>& OnBeforeAutomaticFlush() { return onBeforeAutomaticFlush_; }
  void RaiseBeforeAutomaticFlush() override;

  // Deletes the data of another account. Call before the game is notified of a sign-in.
  base::FreeTask<> InvalidatePreviousUserDataAsync(Token token);

  base::FreeTask<Ref> LoadAsync(StorageType type, Token token) override;
  base::FreeTask<LoadResult<IStorageObject>> LoadWithOriginAsync(StorageType type, Token token) override;
  base::FreeTask<> LoadManyAsync(std::vector<StorageType> types, Token token) override;
  base::FreeTask<Objects> GetObjectsAsync(std::vector<StorageType> types, bool persist, bool createDefaultIfMissing,
                                          Token token) override;
  base::FreeTask<Ref> FetchRemoteAsync(StorageType type, Token token) override;
  base::FreeTask<AdoptOutcome> AdoptRemoteAsync(Ref preview, Token token) override;
  base::FreeTask<Objects> GetRemoteObjectsAsync(std::string sessionToken, std::vector<StorageType> types,
                                                bool createDefaultIfMissing, Token token) override;

  base::FreeTask<FlushResult> Flush(Ref object, Token token) override;
  base::FreeTask<FlushResult> FlushMany(std::vector<Ref> objects, Token token) override;
  void MarkDirty(StorageType type) override;
  void MarkDirty(const Ref& object) override;
  MarkDirtyStatus TryMarkDirty(StorageType type) override;
  base::FreeTask<FlushResult> FlushDirty(Token token) override;
  base::FreeTask<FlushResult> FlushDirtyNow() override;

  bool HasUnsyncedChanges() override;
  base::FreeTask<> UploadBeforeLogoutAsync(Token token) override;

 private:
  using Executor = sdk::ReaderWriterLockExecutor;
  using Waiters = std::vector<base::SharedCompletion<SyncWaitResult>>;
  explicit StorageService(StorageNeeds needs);

  // Return the lock, and throw StorageNotReadyException if there is none. LockWhenReadyAsync waits for a limited time
  // while the lock is being replaced.
  std::shared_ptr<Executor> AcquireRwLock() const;
  base::FreeTask<std::shared_ptr<Executor>> LockWhenReadyAsync(Token token);
  // Creates the lock if there is none. Throws AccountChanged if this player is no longer signed in.
  base::FreeTask<std::shared_ptr<Executor>> OpenLockAsync(std::string userId);
  static std::shared_ptr<Executor> MakeLock();
  bool HoldsLock() const;        // whether the caller holds the lock
  void ThrowIfShutDown() const;  // does not throw while the lock is being replaced
  void ThrowIfNotSynced() const;
  void ThrowIfAccountChanged(const std::string& userBefore) const;  // call after waiting for the lock

  // Runs an action with the lock held, on a background thread. Repeats it if a replacement of the lock has interrupted
  // it.
  template <class Action>
  auto RunAsync(Action action, Token token, bool writes = true) -> decltype(base::FreeTask(action(token)));
  bool IsInterrupted(const std::shared_ptr<Executor>& lock, const std::exception_ptr& error) const;

  base::FreeTask<Ref> LoadInTurnAsync(StorageType type, Token token);
  base::FreeTask<FlushResult> FlushObjectsAsync(std::vector<Ref> objects, Token token);
  // For local objects: ends as soon as their files are written, even if the flush still waits for the lock.
  base::FreeTask<FlushResult> SavedOrFlushedAsync(std::vector<Ref> objects, base::SharedTask<FlushResult> flushing);
  base::FreeTask<FlushResult> FlushBatchAsync(FlushOperationRef operation, Token token);
  base::FreeTask<FlushResult> FlushBatchesAsync(std::vector<Ref> objects, StorageDirtyTracker::Versions versions,
                                                std::size_t most, Token token);
  base::FreeTask<> WaitForLoadsAsync(Token token);  // waits for the loads of types that are marked as dirty
  base::FreeTask<FlushResult> WriteDirtyAsync(Token token);
  // After `writing` has ended, notifies the game's resolver of the conflicts that were resolved. `waits`: the returned
  // task also waits until the resolver has handled this. Pass false for a flush that several callers share: if the
  // resolver itself joined that flush, both would wait for each other.
  base::FreeTask<FlushResult> FlushThenDrainAsync(base::SharedTask<FlushResult> writing, bool waits = true);
  void CheckForMark(StorageType type) const;  // like CheckForFlush, throws if the call is not allowed
  void CheckForFlush(const Ref& object) const;
  base::FreeTask<AdoptOutcome> AdoptInTurnAsync(Ref preview, Token token);
  void UploadLater(std::vector<Ref> objects, std::string ownerUserId);
  base::FreeTask<> FlushOwedAsync(std::vector<Ref> owed, std::string ownerUserId);

  base::FreeTask<> SynchronizeOnceAsync(Token token);
  // Throws if no player is signed in; `withoutId` is the message if the id is missing.
  void RequireUser(const char* withoutId) const;
  base::FreeTask<> InvalidatePreviousUserAsync(std::string userId, Token token);  // call with the lock held
  // Ends all work under the lock, and removes the lock. A new lock can be created only when that is done. If
  // `isReplaced`, later operations wait for the new lock.
  base::FreeTask<> CloseLockAsync(bool isReplaced, bool clearData = false);
  // Ends the wait for a new lock, whether or not there is one. If `of` is given, only if `newLock_` still has this
  // task.
  void EndReplacement(const base::SharedTask<>& of = {});
  // Marks the storage as synchronized. Call with the lock held, so that waiting operations find the new state. Returns
  // a function that notifies the subscribers; call it after releasing the lock. Returns null if the lock was replaced.
  // `attempt` identifies the notifications of this synchronization.
  std::function<void()> BecomeSynced(const std::shared_ptr<Executor>& lock, std::int64_t attempt);
  void DropNotices(std::int64_t attempt);
  base::FreeTask<> DrainNoticesAsync();
  void NotifySyncFailed(const std::exception_ptr& error);
  Waiters TakeWaiters();

  StorageCore core_;
  StorageOwnershipGuard guard_;
  StorageObjectLoader loader_;
  StorageSyncContentApplier applier_;
  StorageConflictDecider decider_;
  StorageConflictResolution resolution_;
  StorageSynchronizer synchronizer_;
  StorageUpload upload_;
  StorageFlushRetry retry_;
  StorageServerCopies copies_;
  StorageLoadOriginResolver origins_;
  StorageFlushWriter writer_;
  StoragePendingUploadDrain drain_;
  std::shared_ptr<StorageFlushCoalescer> coalescer_;

  mutable std::mutex mutex_;  // guards the members below, and each change of core_.isSynced
  std::shared_ptr<Executor> lock_;
  std::optional<base::SharedCompletion<>> newLock_;  // set while the lock is being replaced
  base::SharedTask<> closed_;                        // ends with the work under the previous lock
  Waiters waiters_;
  base::SharedTask<> synchronizing_;  // the latest synchronization, which may have ended
  base::AnySharedTask flushing_;      // the latest flush of given objects, which may have ended
  std::string owedKnownFor_;          // the user whose files were checked for missing uploads
  bool isDisposed_ = false;

  base::SharedEvent<void()> onSynced_{"OnSynced"};
  base::SharedEvent<OnStorageInvalidatedDelegate> onInvalidated_{"OnStorageInvalidated"};
  base::SharedEvent<void(std::exception_ptr)> onSyncFailed_{"OnSyncFailed"};
  base::SharedEvent<void()> onBeforeAutomaticFlush_{"OnBeforeAutomaticFlush"};
};

template <class Action>
auto StorageService::RunAsync(Action action, Token token, bool writes) -> decltype(base::FreeTask(action(token))) {
  constexpr int mostTries = 3;
  for (int tries = 1;; ++tries) {
    const std::shared_ptr<Executor> lock = co_await LockWhenReadyAsync(token);
    const auto run = co_await base::Settled(writes ? lock->ExecuteWriteAsync(action, token, true)
                                                   : lock->ExecuteReadAsync(action, token, true));
    if (!run.Failure() || token.IsCancelled() || tries == mostTries || !IsInterrupted(lock, run.Failure())) {
      co_return run.Result();
    }
  }
}

}  // namespace server
