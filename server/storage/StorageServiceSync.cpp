#include "base/Letters.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/core/tracking/RaiseLogged.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageService.h"

namespace server {
using base::FreeTask;
using base::SharedTask;
using engine::Preferences;
static sdk::LogCategory& Log() { return CloudStorageLogger::Service(); }

// ---- the lock ----

static StorageNotReadyException NotReady(bool isReplaced) {
  if (isReplaced) {
    return {StorageNotReadyReason::Resyncing,
            "Storage is resynchronizing after an authentication. Retry once OnSynced fires."};
  }
  return {StorageNotReadyReason::ShutDown,
          "Storage service has been shut down. Call SynchronizeAsync to re-initialize."};
}

std::shared_ptr<StorageService::Executor> StorageService::AcquireRwLock() const {
  const std::lock_guard lock(mutex_);
  if (!lock_) throw NotReady(newLock_.has_value());
  return lock_;
}

bool StorageService::HoldsLock() const {
  const std::lock_guard lock(mutex_);
  return lock_ && lock_->IsInside();
}

void StorageService::ThrowIfShutDown() const {
  const std::lock_guard lock(mutex_);
  if (!lock_ && !newLock_) throw NotReady(false);
}

void StorageService::ThrowIfNotSynced() const {
  using enum StorageNotReadyReason;
  const std::lock_guard lock(mutex_);
  if (core_.isSynced) return;
  throw StorageNotReadyException(newLock_ ? Resyncing
                                 : lock_  ? NotSynced
                                          : ShutDown,
                                 "IStorageService is not synced. Call SynchronizeAsync() first.");
}

void StorageService::ThrowIfAccountChanged(const std::string& userBefore) const {
  const std::string user = core_.UserId();
  if (!userBefore.empty() && !user.empty() && user != userBefore) throw AccountChanged();
}

FreeTask<std::shared_ptr<StorageService::Executor>> StorageService::LockWhenReadyAsync(Token token) {
  constexpr std::int64_t patienceMs = 5000;
  SharedTask<> opened;
  {
    const std::lock_guard lock(mutex_);
    if (!lock_ && newLock_) opened = newLock_->Task();
  }
  if (opened) {
    co_await base::EndsWithin(opened, patienceMs, token);
    token.ThrowIfCancelled();
  }
  co_return AcquireRwLock();
}

std::shared_ptr<StorageService::Executor> StorageService::MakeLock() {
  return std::make_shared<Executor>("ISyncedStorageClient", true);
}

bool StorageService::IsInterrupted(const std::shared_ptr<Executor>& lock, const std::exception_ptr& error) const {
  if (!base::As<base::Cancelled>(error) && !base::As<base::InvalidOperation>(error)) return false;
  const std::lock_guard guard(mutex_);
  return newLock_ || (lock_ && lock_ != lock);
}

FreeTask<std::shared_ptr<StorageService::Executor>> StorageService::OpenLockAsync(std::string userId) {
  while (true) {
    if (const std::string now = core_.UserId(); now != userId) {  // a sign-out leaves the storage shut down
      if (now.empty()) EndReplacement();
      throw AccountChanged();
    }
    SharedTask<> closed;
    std::optional<base::SharedCompletion<>> opened;
    bool isNew = false;
    {
      const std::lock_guard guard(mutex_);
      if (isDisposed_) throw base::ObjectDisposed("The storage has been disposed.");
      if (lock_) co_return lock_;
      closed = closed_;
      if (!closed || closed.HasEnded()) {
        lock_ = MakeLock();
        opened = std::exchange(newLock_, {});
        isNew = true;
      }
    }
    if (isNew) Log().Info("ReaderWriterLockExecutor recreated after shutdown");
    if (opened) opened->TrySucceed();
    if (closed && !closed.HasEnded()) co_await base::Settled(closed);
  }
}

FreeTask<> StorageService::CloseLockAsync(bool isReplaced, bool clearData) {
  const base::SharedCompletion<> closed;
  const std::shared_ptr<void> end(nullptr, [closed](void*) { closed.TrySucceed(); });
  std::shared_ptr<Executor> lock;
  SharedTask<> before;
  {
    const std::lock_guard guard(mutex_);
    core_.isSynced = false;
    lock = std::exchange(lock_, nullptr);
    before = std::exchange(closed_, closed.Task());
    if (isReplaced && !newLock_) newLock_.emplace();
  }
  if (!isReplaced) EndReplacement();
  if (before) co_await base::Settled(before);
  if (lock) co_await lock->ShutdownAsync();
  core_.notices.Clear();
  if (!clearData) co_return;
  onSynced_.RemoveAll();
  onInvalidated_.RemoveAll();
  onSyncFailed_.RemoveAll();
  core_.onRemoteDataAdopted.RemoveAll();
  for (const auto& waiter : TakeWaiters()) waiter.TryCancel();
  Log().Info("Clearing data during shutdown...");
  co_await base::OnWorker();
  {
    const std::lock_guard guard(mutex_);
    owedKnownFor_.clear();
  }
  guard_.ClearPersistentData();
}

void StorageService::EndReplacement(const SharedTask<>& of) {
  std::optional<base::SharedCompletion<>> ended;
  {
    const std::lock_guard guard(mutex_);
    if (of && newLock_ && newLock_->Task() != of) return;
    ended = std::exchange(newLock_, {});
  }
  if (ended) ended->TrySucceed();
}

// ---- synchronized or not ----

static void TellOfSync(const std::function<void()>& handler) {
  try {
    handler();
  } catch (...) {
    Log().Exception(std::current_exception(), "OnSynced subscriber threw");
  }
}

std::uint64_t StorageService::AddOnSynced(std::function<void()> handler) {
  if (!handler) return 0;
  std::uint64_t number = 0;
  {
    const std::lock_guard lock(mutex_);
    number = onSynced_.Add("OnSynced", handler);
    if (!core_.isSynced) return number;
  }
  TellOfSync(handler);
  return number;
}

StorageService::Waiters StorageService::TakeWaiters() {
  const std::lock_guard lock(mutex_);
  return std::exchange(waiters_, {});
}

FreeTask<SyncWaitResult> StorageService::WaitUntilSyncedAsync(Token token) {
  const base::SharedCompletion<SyncWaitResult> waiter;
  waiter.CancelWith(token);
  const std::lock_guard lock(mutex_);
  std::erase_if(waiters_, [](const auto& one) { return one.Task().HasEnded(); });  // drop cancelled ones
  if (isDisposed_) {
    waiter.TryCancel();
  } else if (core_.isSynced) {
    waiter.TrySucceed(SyncWaitResult::Synced);
  } else {
    waiters_.push_back(waiter);
  }
  return waiter.Task();
}

void StorageService::RequireUser(const char* withoutId) const {
  if (!core_.needs.api->IsUserAuthenticated()) {
    throw base::InvalidOperation("Server is not authenticated, ensure to connect to Nakama first!");
  }
  if (base::IsBlank(core_.UserId())) throw base::InvalidOperation(withoutId);
}

FreeTask<> StorageService::SynchronizeAsync(Token token) {
  const SharedTask<> synchronizing = SynchronizeOnceAsync(std::move(token));
  const std::lock_guard lock(mutex_);
  return synchronizing_ = synchronizing;
}

FreeTask<> StorageService::SynchronizeOnceAsync(Token token) {
  if (IsSynced()) {
    Log().Warn("Already initialized.");
    co_return;
  }
  core_.Client();
  RequireUser("Authenticated session has no user id; refusing to synchronize to avoid cross-account local data leaks.");
  const std::string user = core_.UserId();
  const std::shared_ptr<Executor> lock = co_await OpenLockAsync(user);
  const std::int64_t attempt = core_.notices.BeginSyncAttempt();
  std::function<void()> tellOfSync;
  const auto synchronize = [&, this](Token stop) -> FreeTask<> {
    core_.syncAttempt = attempt;
    const std::shared_ptr<void> ended(nullptr, [this](void*) { core_.syncAttempt = 0; });
    co_await InvalidatePreviousUserAsync(user, stop);
    co_await synchronizer_.SynchronizeInternalAsync(core_.Account(), stop);
    Preferences::Set(core_.needs.ownerPreference, user);  // with the lock held, so that the next account waits for it
    tellOfSync = BecomeSynced(lock, attempt);
  };
  const auto run = co_await base::Settled(lock->ExecuteWriteAsync(synchronize, token, true));
  if (run.Failure()) {
    DropNotices(attempt);
    if (!base::As<base::Cancelled>(run.Failure())) NotifySyncFailed(run.Failure());
    std::rethrow_exception(run.Failure());
  }
  if (!tellOfSync) co_return DropNotices(attempt);
  tellOfSync();
  if (!IsSynced()) co_return;
  co_await core_.notices.TryDrainAsync();
  co_await drain_.TryDrainPendingUploadsAsync(false, {});
  Log().Info("Initialization complete.");
}

// Drops the notifications of a failed attempt, and delivers the remaining ones in the background.
void StorageService::DropNotices(std::int64_t attempt) {
  core_.notices.ClearAttempt(attempt);
  sdk::Forget(DrainNoticesAsync());
}
FreeTask<> StorageService::DrainNoticesAsync() { co_await core_.notices.TryDrainAsync(); }

void StorageService::NotifySyncFailed(const std::exception_ptr& error) {
  for (const auto& waiter : TakeWaiters()) waiter.TrySucceed(SyncWaitResult::Failed);
  RaiseLogged(onSyncFailed_, Log(), "OnSyncFailed subscriber threw", error);
}

void StorageService::RaiseBeforeAutomaticFlush() {
  RaiseLogged(onBeforeAutomaticFlush_, Log(), "OnBeforeAutomaticFlush subscriber threw; flushing anyway");
}

std::function<void()> StorageService::BecomeSynced(const std::shared_ptr<Executor>& lock, std::int64_t attempt) {
  std::vector<base::SharedEvent<void()>::Handler> handlers;
  Waiters waiters;  // callers that come after an immediate shutdown wait for the next synchronization
  {
    std::unique_lock guard(mutex_);
    if (lock_ != lock) {
      guard.unlock();
      Log().Warn(
          "SynchronizeAsync completed against a superseded executor; concurrent ShutdownAsync/ReSynchronizeAsync took "
          "precedence. Skipping flip and subscriber invocation. Dropping pending conflict-resolution notifications.");
      return nullptr;
    }
    // Copied first: code that sees the flag may remove its subscriber, but relies on being called.
    handlers = onSynced_.Handlers();
    core_.isSynced = true;
    core_.notices.CompleteSyncAttempt(attempt);
    waiters.swap(waiters_);
  }
  return [waiters, handlers] {
    for (const auto& waiter : waiters) waiter.TrySucceed(SyncWaitResult::Synced);
    for (const auto& handler : handlers) TellOfSync(handler);
  };
}

FreeTask<> StorageService::EnsureSyncedAsync(Token token) {
  token.ThrowIfCancelled();
  SharedTask<> replacement;
  const bool isAgain = IsSynced();
  if (isAgain) {
    co_await CloseLockAsync(true);
    const std::lock_guard guard(mutex_);
    if (newLock_) replacement = newLock_->Task();
  }
  const auto synchronizing = co_await base::Settled(SynchronizeAsync(token));
  if (replacement) EndReplacement(replacement);  // in case it has failed before creating a new lock
  if (synchronizing.Failure()) {
    token.ThrowIfCancelled();  // cancellation by a sign-out is not a failure
    std::rethrow_exception(synchronizing.Failure());
  }
  if (isAgain) Log().Info("Re-initialization complete.");
}

// ---- change of the account ----

FreeTask<> StorageService::InvalidatePreviousUserDataAsync(Token token) {
  RequireUser("Authenticated session has no user id; refusing to invalidate to avoid cross-account local data leaks.");
  const std::string user = core_.UserId();
  {
    const std::lock_guard guard(mutex_);
    // The session of the same player was renewed. Return at once, since the caller of the renewal may hold the lock.
    if (owedKnownFor_ == user && guard_.IsVerified(user) && lock_) co_return;
  }
  // Work for another account must end first. It may be waiting for this sign-in, so it is cancelled.
  if (!guard_.IsVerified("") && !guard_.IsVerified(user)) co_await CloseLockAsync(true);
  const std::shared_ptr<Executor> lock = co_await OpenLockAsync(user);
  const auto invalidate = [this, user](Token stop) { return InvalidatePreviousUserAsync(user, stop); };
  co_await lock->ExecuteWriteAsync(invalidate, token, true);
}

FreeTask<> StorageService::InvalidatePreviousUserAsync(std::string userId, Token token) {
  if (core_.UserId() != userId) throw AccountChanged();
  guard_.EnsureLocalDataOwnedByCurrentUser();
  {
    const std::lock_guard lock(mutex_);
    if (owedKnownFor_ == userId) co_return;
  }
  // Marks what an earlier run has saved but not uploaded. A file that cannot be read now may contain such data.
  for (const std::string& key : core_.types.KeyScope()) {
    const auto finding = co_await base::Settled(applier_.FindLocalAsync(*core_.types.Find(key), token));
    if (MustPass(finding.Failure())) std::rethrow_exception(finding.Failure());
    const bool isSent = !finding.Failure() && (!finding.Result() || core_.IsOnServer(key, *finding.Result()));
    if (isSent) continue;
    core_.MarkPendingUpload(key);
    core_.inDoubt.Suspect(key);
  }
  const std::lock_guard lock(mutex_);
  owedKnownFor_ = userId;
}

// ---- shutdown ----

FreeTask<> StorageService::ShutdownAsync(bool clearData) { return CloseLockAsync(false, clearData); }

void StorageService::Dispose() {
  std::shared_ptr<Executor> lock;
  {
    const std::lock_guard guard(mutex_);
    if (std::exchange(isDisposed_, true)) return;
    lock = std::exchange(lock_, nullptr);
  }
  if (lock) sdk::Forget(lock->ShutdownAsync());
  EndReplacement();
  core_.written.Clear();
  core_.cache.Clear();
  for (const auto& waiter : TakeWaiters()) waiter.TryCancel();
}

}  // namespace server
