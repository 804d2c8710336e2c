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

// The storage. Whatever touches stored data runs under one lock and on background threads: a load, a flush or a
// synchronization at a time. Each part of the work has a class of its own; this one keeps them together, and knows
// whether there is a lock at all: a logout takes it away, and the next synchronization brings a new one.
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
  base::SharedTask<> SynchronizeAsync(Token token) override;
  base::SharedTask<> EnsureSyncedAsync(Token token) override;
  base::SharedTask<SyncWaitResult> WaitUntilSyncedAsync(Token token) override;
  base::SharedTask<> ShutdownAsync(bool clearData) override;

  void Dispose() override;

  // Like the events of the interface, a logout drops their subscribers.
  base::SharedEvent<void(std::exception_ptr)>& OnSyncFailed() { return onSyncFailed_; }
  TypesEvent& OnRemoteDataAdopted() { return core_.onRemoteDataAdopted; }  // the live instances have the server's data
  // Before a pause or the end of the program writes what is dirty, on the thread that says so. Not dropped.
  base::SharedEvent<void()>& OnBeforeAutomaticFlush() { return onBeforeAutomaticFlush_; }
  void RaiseBeforeAutomaticFlush() override;

  // Before the game hears of an account: nothing of another one stays on the device.
  base::SharedTask<> InvalidatePreviousUserDataAsync(Token token);

  base::SharedTask<Ref> LoadAsync(StorageType type, Token token) override;
  base::SharedTask<LoadResult<IStorageObject>> LoadWithOriginAsync(StorageType type, Token token) override;
  base::SharedTask<Objects> GetObjectsAsync(std::vector<StorageType> types, bool persist, bool createDefaultIfMissing,
                                            Token token) override;
  base::SharedTask<Ref> FetchRemoteAsync(StorageType type, Token token) override;
  base::SharedTask<AdoptOutcome> AdoptRemoteAsync(Ref preview, Token token) override;
  base::SharedTask<Objects> GetRemoteObjectsAsync(std::string sessionToken, std::vector<StorageType> types,
                                                  bool createDefaultIfMissing, Token token) override;

  base::SharedTask<FlushResult> Flush(Ref object, Token token) override;
  base::SharedTask<FlushResult> FlushMany(std::vector<Ref> objects, Token token) override;
  void MarkDirty(StorageType type) override;
  void MarkDirty(const Ref& object) override;
  MarkDirtyStatus TryMarkDirty(StorageType type) override;
  base::SharedTask<FlushResult> FlushDirty(Token token) override;
  base::SharedTask<FlushResult> FlushDirtyNow() override;

  bool HasUnsyncedChanges() override;
  base::SharedTask<> UploadBeforeLogoutAsync(Token token) override;

 private:
  using Executor = sdk::ReaderWriterLockExecutor;
  using Waiters = std::vector<base::SharedCompletion<SyncWaitResult>>;
  explicit StorageService(StorageNeeds needs);

  // The lock. Throws StorageNotReadyException when there is none; the second one waits a little for a new one.
  std::shared_ptr<Executor> AcquireRwLock() const;
  base::SharedTask<std::shared_ptr<Executor>> LockWhenReadyAsync(Token token);
  // A new one when there is none, as long as this player is signed in.
  base::SharedTask<std::shared_ptr<Executor>> OpenLockAsync(std::string userId);
  static std::shared_ptr<Executor> MakeLock();
  bool HoldsLock() const;        // the caller does
  void ThrowIfShutDown() const;  // a lock that is being replaced counts as one
  void ThrowIfNotSynced() const;
  void ThrowIfAccountChanged(const std::string& userBefore) const;  // what waited for its turn was another one's

  // Does something with the lock held, on a background thread. What a new lock interrupts is begun anew.
  template <class Action>
  std::invoke_result_t<Action, Token> RunAsync(Action action, Token token, bool writes = true);
  bool IsInterrupted(const std::shared_ptr<Executor>& lock, const std::exception_ptr& error) const;

  base::SharedTask<Ref> LoadInTurnAsync(StorageType type, Token token);
  base::SharedTask<FlushResult> FlushObjectsAsync(std::vector<Ref> objects, Token token);
  // For objects that no server gets: done when their files have them, though the flush may still wait for its turn.
  base::SharedTask<FlushResult> SavedOrFlushedAsync(std::vector<Ref> objects, base::SharedTask<FlushResult> flushing);
  base::SharedTask<FlushResult> FlushBatchAsync(FlushOperationRef operation, Token token);
  base::SharedTask<FlushResult> FlushBatchesAsync(std::vector<Ref> objects, StorageDirtyTracker::Versions versions,
                                                  std::size_t most, Token token);
  base::SharedTask<> WaitForLoadsAsync(Token token);  // of what is marked already
  base::SharedTask<FlushResult> WriteDirtyAsync(Token token);
  // Tells the game of conflicts when that has ended. Whoever hears of them may want to save everything, which joins the
  // flush under way: that one does not wait for him.
  base::SharedTask<FlushResult> FlushThenDrainAsync(base::SharedTask<FlushResult> writing, bool waits = true);
  void CheckForMark(StorageType type) const;  // these two throw
  void CheckForFlush(const Ref& object) const;
  base::SharedTask<AdoptOutcome> AdoptInTurnAsync(Ref preview, Token token);
  void UploadLater(std::vector<Ref> objects, std::string ownerUserId);
  base::SharedTask<> FlushOwedAsync(std::vector<Ref> owed, std::string ownerUserId);

  base::SharedTask<> SynchronizeOnceAsync(Token token);
  void RequireUser(const char* withoutId) const;  // throws, with this text when he has no id
  base::SharedTask<> InvalidatePreviousUserAsync(std::string userId, Token token);  // with the lock held
  // Ends what runs under the lock; nobody opens a new one before. Replaced: flushes that come now wait for that.
  base::SharedTask<> CloseLockAsync(bool isReplaced, bool clearData = false);
  void EndReplacement(const base::SharedTask<>& of = {});  // or whichever there is
  // With the lock held: whoever has waited for it asks the server for what the device lacks. Gives what tells
  // everybody, for when the lock is free; none when it is another one by now. The attempt is that of the notices.
  std::function<void()> BecomeSynced(const std::shared_ptr<Executor>& lock, std::int64_t attempt);
  void DropNotices(std::int64_t attempt);
  base::SharedTask<> DrainNoticesAsync();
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

  mutable std::mutex mutex_;  // for these, and for every change of the synced flag
  std::shared_ptr<Executor> lock_;
  std::optional<base::SharedCompletion<>> newLock_;  // while the lock is being replaced
  base::SharedTask<> closed_;                        // ends with what ran under the one before
  Waiters waiters_;
  base::SharedTask<> synchronizing_;  // the latest one, which may have ended
  base::AnySharedTask flushing_;      // the same, of objects that somebody gave
  std::string owedKnownFor_;          // whose files were looked through for what the server lacks
  bool isDisposed_ = false;

  base::SharedEvent<void()> onSynced_{"OnSynced"};
  base::SharedEvent<OnStorageInvalidatedDelegate> onInvalidated_{"OnStorageInvalidated"};
  base::SharedEvent<void(std::exception_ptr)> onSyncFailed_{"OnSyncFailed"};
  base::SharedEvent<void()> onBeforeAutomaticFlush_{"OnBeforeAutomaticFlush"};
};

template <class Action>
std::invoke_result_t<Action, base::CancellationToken> StorageService::RunAsync(Action action, Token token,
                                                                               bool writes) {
  constexpr int mostTries = 3;
  for (int tries = 1;; ++tries) {
    const std::shared_ptr<Executor> lock = co_await LockWhenReadyAsync(token).Anywhere();
    const auto run =
        writes ? lock->ExecuteWriteAsync(action, token, true) : lock->ExecuteReadAsync(action, token, true);
    co_await base::Settled(run).Anywhere();
    if (!run.Failure() || token.IsCancelled() || tries == mostTries || !IsInterrupted(lock, run.Failure())) {
      co_return run.Result();
    }
  }
}

}  // namespace server
