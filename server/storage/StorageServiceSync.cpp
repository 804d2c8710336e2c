#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageService.h"

namespace server {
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

void StorageService::ThrowIfShutDown() const {
  const std::lock_guard lock(mutex_);
  if (!lock_ && !newLock_) throw NotReady(false);
}

SharedTask<std::shared_ptr<StorageService::Executor>> StorageService::LockWhenReadyAsync(Token token) {
  constexpr std::int64_t patienceMs = 5000;
  SharedTask<> opened;
  {
    const std::lock_guard lock(mutex_);
    if (!lock_ && newLock_) opened = newLock_->Task();
  }
  if (opened) {
    const base::CancellationSource stop({token});
    co_await base::FirstOf({opened, base::Delay(patienceMs, stop.Token())}).Anywhere();
    stop.Cancel();
    token.ThrowIfCancelled();
  }
  co_return AcquireRwLock();
}

std::shared_ptr<StorageService::Executor> StorageService::OpenLock() {
  std::optional<base::SharedCompletion<>> opened;
  std::shared_ptr<Executor> executor;
  {
    const std::lock_guard lock(mutex_);
    if (!lock_) {
      lock_ = std::make_shared<Executor>("ISyncedStorageClient", true);
      opened = std::exchange(newLock_, {});
    }
    executor = lock_;
  }
  if (opened) opened->TrySucceed();
  return executor;
}

// ---- synchronized or not ----

std::uint64_t StorageService::AddOnSynced(std::function<void()> handler) {
  std::uint64_t number = 0;
  {
    const std::lock_guard lock(mutex_);
    number = onSynced_.Add("OnSynced", handler);
    if (!core_.isSynced) return number;
  }
  try {
    handler();
  } catch (...) {
    Log().Exception(std::current_exception(), "OnSynced subscriber threw");
  }
  return number;
}

StorageService::Waiters StorageService::TakeWaiters() {
  const std::lock_guard lock(mutex_);
  return std::exchange(waiters_, {});
}

SharedTask<SyncWaitResult> StorageService::WaitUntilSyncedAsync(Token token) {
  const base::SharedCompletion<SyncWaitResult> waiter;
  {
    const std::lock_guard lock(mutex_);
    if (!core_.isSynced) waiters_.push_back(waiter);
  }
  if (IsSynced()) waiter.TrySucceed(SyncWaitResult::Synced);
  waiter.CancelWith(token);
  return waiter.Task();
}

void StorageService::RequireUser(const char* purpose) const {
  if (!core_.needs.api->IsUserAuthenticated()) {
    throw base::InvalidOperation("Server is not authenticated, ensure to connect to Nakama first!");
  }
  if (core_.UserId().empty()) {
    throw base::InvalidOperation("Authenticated session has no user id; refusing to " + std::string(purpose) +
                                 " to avoid cross-account local data leaks.");
  }
}

SharedTask<> StorageService::EnsureSyncedAsync(Token token) { return SynchronizeAsync(std::move(token)); }

SharedTask<> StorageService::SynchronizeAsync(Token token) {
  RequireUser("synchronize");
  const std::shared_ptr<Executor> lock = OpenLock();
  base::NotBuilt("the synchronization with the server");
  co_await InvalidatePreviousUserDataAsync(token).Anywhere();
}

// ---- another account ----

SharedTask<> StorageService::InvalidatePreviousUserDataAsync(Token token) {
  RequireUser("invalidate");
  const std::string user = core_.UserId();
  const std::string owner = Preferences::GetText(core_.needs.ownerPreference);
  if (guard_.IsVerified(user) && (owner.empty() || owner == user)) {
    OpenLock();
    co_return;  // a renewed session: whoever waits for it may hold the lock
  }
  const std::shared_ptr<Executor> lock = OpenLock();
  const auto invalidate = [this, user](Token) -> SharedTask<> {
    InvalidatePreviousUser(user);
    co_return;
  };
  co_await lock->ExecuteWriteAsync(invalidate, token, true).Anywhere();
}

void StorageService::InvalidatePreviousUser(const std::string& userId) {
  const std::string owner = Preferences::GetText(core_.needs.ownerPreference);
  if (!owner.empty() && owner != userId) {
    {
      const std::lock_guard lock(mutex_);
      core_.isSynced = false;
    }
    guard_.ClearPersistentData();
    Preferences::Delete(core_.needs.ownerPreference);
  }
  guard_.EnsureLocalDataOwnedByCurrentUser();
}

SharedTask<> StorageService::RaiseInvalidatedAsync(std::vector<StorageType> types) {
  const auto outside = base::OutsideAllFlows();  // a subscriber may load, which takes the lock
  co_await base::OnWorker();
  onInvalidated_.Raise(std::move(types));
}

SharedTask<> StorageService::ShutdownAsync(bool clearData) {
  std::shared_ptr<Executor> lock;
  std::optional<base::SharedCompletion<>> opened;
  {
    const std::lock_guard guard(mutex_);
    lock = std::exchange(lock_, nullptr);
    opened = std::exchange(newLock_, {});
    core_.isSynced = false;
  }
  if (opened) opened->TrySucceed();
  if (lock) co_await lock->ShutdownAsync().Anywhere();
  if (!clearData) co_return;
  Log().Info("Clearing data during shutdown...");
  onSynced_.RemoveAll();
  onInvalidated_.RemoveAll();
  for (const auto& waiter : TakeWaiters()) waiter.TryCancel();
  co_await base::OnWorker();
  guard_.ClearPersistentData();
}

}  // namespace server
