#pragma once
#include <algorithm>
#include <mutex>

#include "sdk/core/ITrustedTimeService.h"
#include "server/accounts/UnsyncedChangesBeforeLogout.h"
#include "server/core/session/IUnsyncedChangesSource.h"
#include "server/core/tracking/RaiseLogged.h"
#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/PostAuthInitialization.h"

namespace server {

// The containers that a live feature's service has bound: to bind a container means to create a handler for it. The
// handlers are dropped when the account changes. A service derives from this class, names its interface, and calls Keep
// once after construction. The service itself binds the containers: see LiveOpsService.
//
// A handler has ContainerId and Shutdown, after which it changes nothing any more. Handler::Cache is the stored class
// with the state of the containers. Its KeepOnly removes all containers except the given ones, and returns how many
// were removed; its IsEmpty tells whether it has any data.
template <class Interface, class Handler>
class LiveOpsContainers : public Interface,
                          public IEmptyOnlineSnapshotApplier,
                          public IUnsyncedChangesSource,
                          public std::enable_shared_from_this<LiveOpsContainers<Interface, Handler>> {
 public:
  using Cache = typename Handler::Cache;
  using ContainerMap = typename Interface::ContainerMap;

  ContainerMap Containers() override {
    caches_->ApplyPendingInvalidation();
    ContainerMap containers;
    for (const auto& handler : Bound()) containers.Add(handler->ContainerId(), handler);
    return containers;
  }
  base::FreeTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) override;
  base::FreeTask<> ShutdownAsync() override;
  // A sign-out first syncs the containers with changes by the player that the server has not confirmed.
  bool HasUnsyncedChanges() override;
  base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) override;
  // Call when StorageClearedSignal is raised; see LiveOpsCaches.
  void DropCachesForStorageReset(bool forceTeardown, bool subscribeAgain) {
    caches_->DropCachesForStorageReset(forceTeardown, subscribeAgain);
  }

 protected:
  using Handlers = std::vector<std::shared_ptr<Handler>>;  // in the order in which they were bound

  // `classes` are the stored classes: Cache, and those that belong to it. `time` is the clock of the handlers; may be
  // null.
  void Keep(const LiveOpsTexts& texts, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
            std::vector<LiveOpsStored> classes, std::shared_ptr<sdk::ITrustedTimeService> time = nullptr);

  Handlers Bound() const {
    const std::lock_guard lock(mutex_);
    return areHidden_ ? Handlers() : handlers_;
  }
  void AnnounceInitialized();  // raises OnInitialized, at most once after each bind
  virtual void LogShutdown() const { log_->Info("Shutdown: containers={}", Bound().size()); }

  // The steps of a bind; call them in this order, with the caches loaded. MayBind returns false if the service has shut
  // down or the account has changed. StopHandlersAsync stops the old handlers, so that their late answers cannot change
  // what the new ones start with. It waits until subscribers have received all events of the old handlers, and returns
  // whether the bind may continue. Replace binds the new handlers.
  bool MayBind() const;
  bool IsShutDown() const {
    const std::lock_guard lock(mutex_);
    return isShutDown_;
  }
  bool BindCachesAreGone() const;
  base::FreeTask<bool> StopHandlersAsync();
  void Replace(Handlers handlers);
  // After Hide, Containers() is empty until the next bind, but subscribers still receive the events of the old
  // handlers.
  void Hide();
  void ShowAgain();  // call if the bind after Hide was given up
  bool AreHidden() const {
    const std::lock_guard lock(mutex_);
    return areHidden_;
  }
  std::size_t ForgetAllBut(const std::vector<std::string>& containerIds);
  // Removes all stored state, since the server has nothing for the player; call with the caches loaded.
  virtual base::FreeTask<> ForgetAllAsync();

  std::shared_ptr<LiveOpsCaches> caches_;
  const LiveOpsTexts* texts_ = nullptr;
  const sdk::LogCategory* log_ = nullptr;

 private:
  void Unbind() { Stop(Exchange({})); }  // without raising an event
  Handlers Exchange(Handlers handlers);  // returns the handlers that were bound before
  void Stop(const Handlers& handlers) const;
  void RaiseContainersChanged() const;
  bool HasCachedStorageData() const;
  void FollowClock(std::int64_t seconds);

  std::shared_ptr<sdk::ITrustedTimeService> time_;
  mutable std::mutex mutex_;
  Handlers handlers_;
  bool areHidden_ = false, hasInitialized_ = false, isShutDown_ = false;
};

// ---- implementation ----

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Keep(const LiveOpsTexts& texts, const sdk::LogCategory& log,
                                                 std::shared_ptr<IStorageService> storage,
                                                 std::vector<LiveOpsStored> classes,
                                                 std::shared_ptr<sdk::ITrustedTimeService> time) {
  texts_ = &texts;
  log_ = &log;
  const auto lose = [weak = this->weak_from_this()]() -> std::function<void()> {
    const auto known = weak.lock();
    if (!known) return [] {};
    return [known, handlers = known->Exchange({})] { known->Stop(handlers); };
  };
  const auto announceLoss = [weak = this->weak_from_this()] {
    if (const auto known = weak.lock()) known->RaiseContainersChanged();
  };
  caches_ = LiveOpsCaches::Create(texts, log, std::move(storage), std::move(classes), lose, announceLoss);
  UnsyncedChangesBeforeLogout::Add(this->shared_from_this());
  time_ = std::move(time);
  if (time_) time_->OnServerTimeSynced.template Add<&LiveOpsContainers::FollowClock>(this->shared_from_this());
}

template <class Interface, class Handler>
bool LiveOpsContainers<Interface, Handler>::HasUnsyncedChanges() {
  caches_->ApplyPendingInvalidation();
  return std::ranges::any_of(Bound(), [](const auto& handler) { return handler->HasUntoldChanges(); });
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsContainers<Interface, Handler>::UploadBeforeLogoutAsync(base::CancellationToken token) {
  caches_->ApplyPendingInvalidation();
  std::vector<base::AnySharedTask> syncs;
  for (const auto& handler : Bound()) {
    if constexpr (requires { handler->SyncAsync(token); }) {  // a handler without SyncAsync sends every change at once
      if (handler->HasUntoldChanges()) syncs.push_back(handler->SyncAsync(token));
    }
  }
  return base::AllOf(std::move(syncs));
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::FollowClock(std::int64_t) {
  for (const auto& handler : Bound()) handler->FollowClock();
}

template <class Interface, class Handler>
bool LiveOpsContainers<Interface, Handler>::MayBind() const {
  if (!IsShutDown()) return !BindCachesAreGone();
  log_->Warn(texts_->bindIgnored);
  return false;
}

template <class Interface, class Handler>
bool LiveOpsContainers<Interface, Handler>::BindCachesAreGone() const {
  if (!caches_->AreGone()) return false;
  log_->Warn(texts_->bindAborted);
  return true;
}

template <class Interface, class Handler>
base::FreeTask<bool> LiveOpsContainers<Interface, Handler>::StopHandlersAsync() {
  co_await caches_->ReleasedAsync();
  if (!MayBind()) co_return false;
  Handlers handlers;
  {
    const std::lock_guard lock(mutex_);
    handlers = handlers_;
  }
  Stop(handlers);
  co_return true;
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Stop(const Handlers& handlers) const {
  for (const auto& handler : handlers) {
    try {
      handler->Shutdown();
    } catch (...) {
      log_->Exception(std::current_exception(), texts_->handlerThrew);
    }
  }
}

template <class Interface, class Handler>
auto LiveOpsContainers<Interface, Handler>::Exchange(Handlers handlers) -> Handlers {
  const std::lock_guard lock(mutex_);
  areHidden_ = hasInitialized_ = false;
  return std::exchange(handlers_, std::move(handlers));
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Replace(Handlers handlers) {
  Stop(Exchange(std::move(handlers)));
  RaiseContainersChanged();
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Hide() {
  const std::lock_guard lock(mutex_);
  areHidden_ = true;
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::ShowAgain() {
  const std::lock_guard lock(mutex_);
  areHidden_ = false;
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::RaiseContainersChanged() const {
  RaiseLogged(this->OnContainersChanged, *log_, "OnContainersChanged subscriber threw; continuing.");
}

template <class Interface, class Handler>
bool LiveOpsContainers<Interface, Handler>::HasCachedStorageData() const {
  const auto cache = caches_->template Get<Cache>();
  if (!cache) return false;
  const std::lock_guard lock(cache->Content());
  return !cache->IsEmpty();
}

template <class Interface, class Handler>
std::size_t LiveOpsContainers<Interface, Handler>::ForgetAllBut(const std::vector<std::string>& containerIds) {
  const auto cache = caches_->template Get<Cache>();
  if (!cache) return 0;
  const std::lock_guard lock(cache->Content());
  return cache->KeepOnly(containerIds);
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsContainers<Interface, Handler>::ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  const auto forget = [this, token] {
    token.ThrowIfCancelled();
    return ForgetAllAsync();
  };
  co_await base::UnlessCancelled(caches_->RunAsync(forget), token);
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsContainers<Interface, Handler>::ForgetAllAsync() {
  if (IsShutDown() || !HasCachedStorageData()) co_return;  // after the shutdown the file belongs to the next service
  ForgetAllBut({});
  co_await caches_->template FlushCacheImmediatelyAsync<Cache>();
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsContainers<Interface, Handler>::ShutdownAsync() {
  {
    const std::lock_guard lock(mutex_);
    isShutDown_ = true;
  }
  LogShutdown();
  if (time_) time_->OnServerTimeSynced.template Remove<&LiveOpsContainers::FollowClock>(this);
  this->OnContainersChanged.RemoveAll();
  this->OnInitialized.RemoveAll();
  // If called by a subscriber: let all subscribers receive the current events first.
  co_await caches_->ReleasedAsync();
  Unbind();  // stops the handlers before the last writes, so that late answers change nothing
  co_await caches_->CloseAsync();
  Unbind();  // stops handlers that a bind has added in the meantime
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::AnnounceInitialized() {
  {
    const std::lock_guard lock(mutex_);
    if (std::exchange(hasInitialized_, true)) return;
  }
  RaiseLogged(this->OnInitialized, *log_, "OnInitialized subscriber threw; continuing.");
}

}  // namespace server
