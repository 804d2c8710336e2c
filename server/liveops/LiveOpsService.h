#pragma once
#include <algorithm>
#include <mutex>

#include "server/liveops/LiveOpsCaches.h"
#include "server/liveops/PostAuthInitialization.h"

namespace server {

// What the services of live features have in common: which containers are bound, each with a handler that syncs it, and
// that none is left when the account changes. The service of a feature derives from it, with its interface:
//
//   class LavaQuestService : public LiveOpsService<ILavaQuestService, LavaQuestContainerHandler> {...};
//
// and calls Keep when it is made. A handler has ContainerId, IsInitialized and Shutdown, after which it changes nothing
// any more. Its `Cache` is the stored class that has DataByContainerId; KeepOnly makes it forget all others, and gives
// how many those were.
template <class Interface, class Handler>
class LiveOpsService : public Interface,
                       public IEmptyOnlineSnapshotApplier,
                       public std::enable_shared_from_this<LiveOpsService<Interface, Handler>> {
 public:
  using Cache = typename Handler::Cache;
  using ContainerMap = typename Interface::ContainerMap;

  ContainerMap Containers() override {
    caches_->ApplyInvalidation();
    ContainerMap containers;
    for (const auto& handler : Bound()) containers[handler->ContainerId()] = handler;
    return containers;
  }
  bool IsInitialized() override {
    caches_->ApplyInvalidation();
    return std::ranges::any_of(Bound(), [](const auto& handler) { return handler->IsInitialized(); });
  }
  base::SharedTask<> BindContainerIds(std::vector<std::string> containerIds, base::CancellationToken token) override;
  base::SharedTask<> BindKeptAsync(base::CancellationToken token);  // those that the device has a state of
  base::SharedTask<> ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) override;
  base::SharedTask<> ShutdownAsync() override;
  void OnStorageCleared(StorageClearReason reason) { caches_->OnStorageCleared(reason); }

 protected:
  using Handlers = std::vector<std::shared_ptr<Handler>>;  // in the order in which they were bound

  // The title is for the log: "Lava Quest". `others` is what the device keeps beside the containers.
  void Keep(std::string title, const sdk::LogCategory& log, std::shared_ptr<IStorageService> storage,
            std::vector<StorageType> others = {});
  virtual std::shared_ptr<Handler> MakeHandler(const std::string& containerId) = 0;
  virtual base::SharedTask<> BindAsync(std::vector<std::string> containerIds);
  virtual base::SharedTask<> PruneAsync(std::vector<std::string> containerIds);  // forgets all others

  Handlers Bound() const {
    const std::lock_guard lock(mutex_);
    return handlers_;
  }
  bool AreStillBound(const Handlers& handlers);  // logs it when they are not
  void AnnounceInitialized();                    // once for each set of containers

  // Syncs one after the other. `ended` raises the events: also for a round that was cancelled, which is not whole.
  template <class Round, class Code>
  base::SharedTask<sdk::Result<Round, Code>> SyncEachAsync(std::function<void(const Round&, bool isWhole)> ended,
                                                           base::CancellationToken token);

  std::shared_ptr<LiveOpsCaches> caches_;

 private:
  void Replace(Handlers handlers);
  std::size_t ForgetAllBut(const std::vector<std::string>& containerIds);

  std::string title_;
  const sdk::LogCategory* log_ = nullptr;
  mutable std::mutex mutex_;
  Handlers handlers_;
  bool hasInitialized_ = false, isShutDown_ = false;
};

// ---- how it works ----

template <class Interface, class Handler>
void LiveOpsService<Interface, Handler>::Keep(std::string title, const sdk::LogCategory& log,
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
void LiveOpsService<Interface, Handler>::Replace(Handlers handlers) {
  {
    const std::lock_guard lock(mutex_);
    std::swap(handlers, handlers_);
    hasInitialized_ = false;
  }
  for (const auto& old : handlers) old->Shutdown();
  this->OnContainersChanged.Raise();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::BindContainerIds(std::vector<std::string> containerIds,
                                                                        base::CancellationToken token) {
  std::vector<std::string> ids;
  for (std::string& id : containerIds) {
    if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(std::move(id));
  }
  const auto bind = [this, ids, token] {
    token.ThrowIfCancelled();
    return BindAsync(ids);
  };
  co_await caches_->RunAsync(bind).Anywhere();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::BindKeptAsync(base::CancellationToken token) {
  const auto bind = [this, token] {
    token.ThrowIfCancelled();
    std::vector<std::string> ids;
    if (const auto cache = caches_->template Get<Cache>()) {
      const std::lock_guard lock(cache->Content());
      for (const auto& [id, data] : cache->DataByContainerId) ids.push_back(id);
    }
    return ids.empty() ? base::AllOf({}) : BindAsync(std::move(ids));
  };
  co_await caches_->RunAsync(bind).Anywhere();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::BindAsync(std::vector<std::string> containerIds) {
  bool isShutDown = false;
  {
    const std::lock_guard lock(mutex_);
    isShutDown = isShutDown_;
  }
  if (isShutDown) {
    log_->Warn(
        "BindContainerIds ignored: the {} service has shut down. Initialize the module again to get a new service.",
        title_);
    co_return;
  }
  co_await caches_->FlushedAsync().Anywhere();
  if (!containerIds.empty()) co_await PruneAsync(containerIds).Anywhere();
  if (caches_->AreGone()) {
    log_->Warn("BindContainerIds aborted: the {} caches were deleted mid-bind (account link/switch).", title_);
    co_return;
  }
  for (const auto& old : Bound()) old->Shutdown();  // late answers must not change what the new ones begin with
  Handlers handlers;
  for (const std::string& id : containerIds) handlers.push_back(MakeHandler(id));
  Replace(std::move(handlers));
}

template <class Interface, class Handler>
std::size_t LiveOpsService<Interface, Handler>::ForgetAllBut(const std::vector<std::string>& containerIds) {
  const auto cache = caches_->template Get<Cache>();
  if (!cache) return 0;
  const std::lock_guard lock(cache->Content());
  return cache->KeepOnly(containerIds);
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::PruneAsync(std::vector<std::string> containerIds) {
  const std::size_t forgotten = ForgetAllBut(containerIds);
  if (forgotten == 0) co_return;
  log_->Info("Cache: pruned {} stale container(s) no longer bound.", forgotten);
  caches_->template RequestFlush<Cache>();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  const auto forget = [this]() -> base::SharedTask<> {
    return ForgetAllBut({}) > 0 ? caches_->template FlushNowAsync<Cache>() : base::AllOf({});
  };
  co_await caches_->RunAsync(forget).Anywhere();
}

template <class Interface, class Handler>
base::SharedTask<> LiveOpsService<Interface, Handler>::ShutdownAsync() {
  {
    const std::lock_guard lock(mutex_);
    isShutDown_ = true;
  }
  this->OnContainersChanged.RemoveAll();
  this->OnInitialized.RemoveAll();
  this->OnAllSynced.RemoveAll();
  co_await caches_->CloseAsync().Anywhere();
  Replace({});
}

template <class Interface, class Handler>
bool LiveOpsService<Interface, Handler>::AreStillBound(const Handlers& handlers) {
  caches_->ApplyInvalidation();
  if (Bound() == handlers) return true;
  log_->Warn(
      "SyncAllAsync finished after the {} containers were bound anew or dropped (account link/switch or shutdown); "
      "OnInitialized / OnAllSynced are not raised for the previous ones.",
      title_);
  return false;
}

template <class Interface, class Handler>
void LiveOpsService<Interface, Handler>::AnnounceInitialized() {
  {
    const std::lock_guard lock(mutex_);
    if (std::exchange(hasInitialized_, true)) return;
  }
  this->OnInitialized.Raise();
}

template <class Interface, class Handler>
template <class Round, class Code>
base::SharedTask<sdk::Result<Round, Code>> LiveOpsService<Interface, Handler>::SyncEachAsync(
    std::function<void(const Round&, bool isWhole)> ended, base::CancellationToken token) {
  caches_->ApplyInvalidation();
  if (token.IsCancelled()) {
    co_return sdk::Error(Code::Cancelled, std::make_exception_ptr(base::Cancelled(token)));
  }
  Round round;
  const Handlers handlers = Bound();
  if (handlers.empty()) {
    log_->Warn("SyncAllAsync called with no containers bound. Call BindContainerIds first.");
    co_return round;
  }
  for (const auto& handler : handlers) {
    const auto result = co_await handler->SyncAsync(token).Anywhere();
    const bool isCancelled = result.IsFailure() && result.GetError().GetCode() == Code::Cancelled;
    if (result.IsSuccess()) {
      round.SyncedContainerIds.push_back(handler->ContainerId());
      if (result.Value().FromCache) round.CachedContainerIds.push_back(handler->ContainerId());
      if constexpr (requires { result.Value().IsOnlineRequired(); }) {
        if (result.Value().IsOnlineRequired()) round.OnlineRequiredContainerIds.push_back(handler->ContainerId());
      }
    } else if (!isCancelled) {
      round.Failures.push_back({handler->ContainerId(), result.GetError()});
    }
    const bool areBound = AreStillBound(handlers);
    if (isCancelled) {
      if (areBound) ended(round, false);
      co_return result.GetError();
    }
    if (!areBound) {
      round.Status = decltype(round.Status)::BindingsDropped;
      co_return round;
    }
  }
  ended(round, true);
  if (round.SyncedContainerIds.empty()) co_return round.Failures.front().Error;
  if (!round.Failures.empty()) round.Status = decltype(round.Status)::PartialFailure;
  co_return round;
}

}  // namespace server
