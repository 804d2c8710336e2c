#pragma once
#include <mutex>

#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/LiveOpsEvents.h"
#include "server/liveops/PostAuthInitialization.h"

namespace server {

// Which containers the service of a live feature has bound, each with a handler; none is left when the account changes.
// The service derives from it, with its interface, and calls Keep when it is made. How it binds is its own business:
// see LiveOpsService.
//
// A handler has ContainerId, and Shutdown, after which it changes nothing any more. Its `Cache` is the stored class
// with the state of the containers; KeepOnly makes it forget all others, and gives how many those were.
template <class Interface, class Handler>
class LiveOpsContainers : public Interface,
                          public IEmptyOnlineSnapshotApplier,
                          public std::enable_shared_from_this<LiveOpsContainers<Interface, Handler>> {
 public:
  using Cache = typename Handler::Cache;
  using ContainerMap = typename Interface::ContainerMap;

  ContainerMap Containers() override {
    caches_->ApplyInvalidation();
    ContainerMap containers;
    for (const auto& handler : Bound()) containers[handler->ContainerId()] = handler;
    return containers;
  }
  base::SharedTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) override;
  base::SharedTask<> ShutdownAsync() override;
  void OnStorageCleared(StorageClearReason reason) { caches_->OnStorageCleared(reason); }

 protected:
  using Handlers = std::vector<std::shared_ptr<Handler>>;  // in the order in which they were bound

  // The title is for the log: "Lava Quest". `others` is what the device keeps beside the containers.
  void Keep(std::string title, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
            std::vector<StorageType> others = {});

  Handlers Bound() const {
    const std::lock_guard lock(mutex_);
    return handlers_;
  }
  void AnnounceInitialized();  // once for each set of containers
  virtual void LogShutdown() const { log_->Info("Shutdown: containers={}", Bound().size()); }

  // For a bind, which runs with the caches. First it asks whether it may go on, again after each wait: not after the
  // service's end, nor when the account has changed. Then it stops the old handlers, whose late answers must not change
  // what the new ones begin with, and replaces them.
  bool MayBind() const;
  void StopHandlers();
  void Replace(Handlers handlers);
  std::size_t ForgetAllBut(const std::vector<std::string>& containerIds);

  std::shared_ptr<LiveOpsCaches> caches_;
  std::string title_;
  const sdk::LogCategory* log_ = nullptr;

 private:
  bool IsShutDown() const {
    const std::lock_guard lock(mutex_);
    return isShutDown_;
  }

  mutable std::mutex mutex_;
  Handlers handlers_;
  bool hasInitialized_ = false, isShutDown_ = false;
};

// ---- how it works ----

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Keep(std::string title, const sdk::LogCategory& log,
                                                 std::shared_ptr<IStorageService> storage,
                                                 std::vector<StorageType> others) {
  title_ = title;
  log_ = &log;
  others.push_back(StorageType::Of<Cache>());
  const auto lost = [weak = this->weak_from_this()] {
    if (const auto known = weak.lock()) known->Replace({});
  };
  caches_ = LiveOpsCaches::Create(std::move(title), log, std::move(storage), std::move(others), lost);
}

template <class Interface, class Handler>
bool LiveOpsContainers<Interface, Handler>::MayBind() const {
  if (IsShutDown()) {
    log_->Warn(
        "BindContainerIds ignored: the {} service has shut down. Initialize the module again to get a new service.",
        title_);
  } else if (caches_->AreGone()) {
    log_->Warn(
        "BindContainerIds aborted: the {} deleted or released mid-bind (account link/switch or shutdown). The teardown "
        "is "
        "applied on exit.",
        caches_->Described());
  } else {
    return true;
  }
  return false;
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::StopHandlers() {
  for (const auto& handler : Bound()) handler->Shutdown();
}

template <class Interface, class Handler>
void LiveOpsContainers<Interface, Handler>::Replace(Handlers handlers) {
  {
    const std::lock_guard lock(mutex_);
    std::swap(handlers, handlers_);
    hasInitialized_ = false;
  }
  for (const auto& old : handlers) old->Shutdown();
  RaiseLogged(this->OnContainersChanged, *log_, "OnContainersChanged subscriber threw; continuing.");
}

template <class Interface, class Handler>
std::size_t LiveOpsContainers<Interface, Handler>::ForgetAllBut(const std::vector<std::string>& containerIds) {
  const auto cache = caches_->template Get<Cache>();
  if (!cache) return 0;
  const std::lock_guard lock(cache->Content());
  return cache->KeepOnly(containerIds);
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsContainers<Interface, Handler>::ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  if (IsShutDown()) co_return;  // the file belongs to the next service
  const auto forget = [this]() -> base::SharedTask<> {
    return ForgetAllBut({}) > 0 ? caches_->template FlushNowAsync<Cache>() : base::AllOf({});
  };
  co_await caches_->RunAsync(forget).Anywhere();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsContainers<Interface, Handler>::ShutdownAsync() {
  {
    const std::lock_guard lock(mutex_);
    isShutDown_ = true;
  }
  LogShutdown();
  this->OnContainersChanged.RemoveAll();
  this->OnInitialized.RemoveAll();
  co_await caches_->CloseAsync().Anywhere();
  Replace({});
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
