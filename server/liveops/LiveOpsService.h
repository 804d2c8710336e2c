#pragma once
#include <algorithm>

#include "base/Letters.h"
#include "server/liveops/LiveOpsContainers.h"

namespace server {

// Base of the services of daily rewards, quest and tournament: they bind containers by id and sync all of them. A
// feature's service derives from it and names its interface:
//
//   class LavaQuestService : public LiveOpsService<ILavaQuestService, LavaQuestContainerHandler> {...};
//
// The stored class of the feature must have DataByContainerId.
template <class Interface, class Handler>
class LiveOpsService : public LiveOpsContainers<Interface, Handler>, public IKeptContainersBinder {
 public:
  using typename LiveOpsContainers<Interface, Handler>::Cache;

  bool IsInitialized() override {
    caches_->ApplyPendingInvalidation();
    return std::ranges::any_of(Bound(), [](const auto& handler) { return handler->IsInitialized(); });
  }
  base::FreeTask<> BindContainerIds(std::vector<std::string> containerIds, base::CancellationToken token = {}) override;
  base::FreeTask<> BindKeptAsync(base::CancellationToken token) override;

 protected:
  using typename LiveOpsContainers<Interface, Handler>::Handlers;
  using LiveOpsContainers<Interface, Handler>::Bound;
  using LiveOpsContainers<Interface, Handler>::caches_;
  using LiveOpsContainers<Interface, Handler>::log_;
  using LiveOpsContainers<Interface, Handler>::texts_;

  static std::vector<std::string> Distinct(std::vector<std::string> containerIds);  // without empty and repeated ids
  virtual std::shared_ptr<Handler> MakeHandler(const std::string& containerId) = 0;
  // Returns true if these containers are bound already, so that a bind need not do anything.
  virtual bool AreBoundAlready(const std::vector<std::string>&) const { return false; }
  // Binds these containers. If the server has listed them (`isListed`), the stored state of all others is removed. An
  // empty list removes nothing.
  virtual base::FreeTask<> BindAsync(std::vector<std::string> containerIds, bool isListed,
                                     base::CancellationToken token);
  // Removes the stored state of all other containers.
  virtual base::FreeTask<> PruneCacheToBoundContainers(std::vector<std::string> containerIds);
  bool ForgetUnbound(const std::vector<std::string>& containerIds);  // returns whether any state was removed
  bool AreStillBound(const Handlers& handlers);                      // logs it if they are not

  // Syncs the containers one after the other. OnInitialized is raised once for each set of containers, after a round
  // that `isEnough` accepts, even if the round was cancelled. `allSynced` is called after each complete round without
  // failures.
  template <class Round, class Code>
  base::FreeTask<sdk::Result<Round, Code>> SyncEachAsync(std::function<bool(const Round&)> isEnough,
                                                         std::function<void(const Round&)> allSynced,
                                                         base::CancellationToken token);
};

// ---- implementation ----

template <class Interface, class Handler>
std::vector<std::string> LiveOpsService<Interface, Handler>::Distinct(std::vector<std::string> containerIds) {
  std::vector<std::string> ids;
  for (std::string& id : containerIds) {
    if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(std::move(id));
  }
  return ids;
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsService<Interface, Handler>::BindContainerIds(std::vector<std::string> containerIds,
                                                                      base::CancellationToken token) {
  const std::vector<std::string> ids = Distinct(std::move(containerIds));
  const auto bind = [this, ids, token] {
    token.ThrowIfCancelled();
    return BindAsync(ids, true, token);
  };
  const auto isDone = [this, ids, token] {
    return !token.IsCancelled() && !this->IsShutDown() && AreBoundAlready(ids);
  };
  co_await base::UnlessCancelled(caches_->RunAsync(bind, isDone), token);
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsService<Interface, Handler>::BindKeptAsync(base::CancellationToken token) {
  const auto bind = [this, token] {
    token.ThrowIfCancelled();
    std::vector<std::string> ids;
    if (const auto cache = caches_->template Get<Cache>()) {
      const std::lock_guard lock(cache->Content());
      for (const auto& [id, data] : cache->DataByContainerId) ids.push_back(id);
    }
    return ids.empty() ? base::AllOf({}) : BindAsync(std::move(ids), false, token);
  };
  co_await caches_->RunAsync(bind);
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsService<Interface, Handler>::BindAsync(std::vector<std::string> containerIds, bool isListed,
                                                               base::CancellationToken token) {
  if (!this->MayBind()) co_return;
  token.ThrowIfCancelled();
  if (isListed && !containerIds.empty()) co_await PruneCacheToBoundContainers(containerIds);
  if (!co_await this->StopHandlersAsync()) co_return;
  const bool hasLateAnswer = isListed && !containerIds.empty() && this->ForgetAllBut(containerIds) > 0;
  // An answer has brought back a container that was just removed.
  if (hasLateAnswer) caches_->template RequestCacheFlush<Cache>();
  Handlers handlers;
  for (const std::string& id : containerIds) {
    handlers.push_back(MakeHandler(id));
    handlers.back()->IsListed = isListed;
  }
  log_->Info("Bound {} container(s): [{}]", handlers.size(), base::Joined(containerIds));
  this->Replace(std::move(handlers));
}

template <class Interface, class Handler>
bool LiveOpsService<Interface, Handler>::ForgetUnbound(const std::vector<std::string>& containerIds) {
  const std::size_t forgotten = this->ForgetAllBut(containerIds);
  if (forgotten > 0) log_->Info("Cache: pruned {} stale container(s) no longer bound.", forgotten);
  return forgotten > 0;
}

template <class Interface, class Handler>
base::FreeTask<> LiveOpsService<Interface, Handler>::PruneCacheToBoundContainers(
    std::vector<std::string> containerIds) {
  ForgetUnbound(containerIds);
  caches_->template RequestCacheFlush<Cache>();  // the feature may have removed more than the containers' states
  return base::AllOf({});
}

template <class Interface, class Handler>
bool LiveOpsService<Interface, Handler>::AreStillBound(const Handlers& handlers) {
  caches_->ApplyPendingInvalidation();
  if (Bound() == handlers) return true;
  if (Bound().empty() && !this->AreHidden()) {
    log_->Warn(texts_->syncOutdated);
  } else {
    log_->Warn(
        "SyncAllAsync finished after the bound container set was replaced by a concurrent BindContainerIds; "
        "OnInitialized / OnAllSynced are not raised for the previous binding.");
  }
  return false;
}

template <class Interface, class Handler>
template <class Round, class Code>
base::FreeTask<sdk::Result<Round, Code>> LiveOpsService<Interface, Handler>::SyncEachAsync(
    std::function<bool(const Round&)> isEnough, std::function<void(const Round&)> allSynced,
    base::CancellationToken token) {
  if (token.IsCancelled()) {
    co_return sdk::Error(Code::Cancelled, std::make_exception_ptr(base::Cancelled(token)));
  }
  caches_->ApplyPendingInvalidation();
  Round round;
  round.Status = decltype(round.Status)::AllSucceeded;
  const Handlers handlers = Bound();
  if (handlers.empty()) {
    log_->Warn("SyncAllAsync called with no containers bound. Call BindContainerIds first.");
    co_return round;
  }
  const auto announce = [&] {
    if (isEnough(round) && IsInitialized()) this->AnnounceInitialized();
  };
  const auto dropped = [&] {
    round.Status = decltype(round.Status)::BindingsDropped;
    return round;
  };
  for (const auto& handler : handlers) {
    const auto result = co_await handler->SyncAsync(token);
    if (result.IsFailure() && result.GetError().GetCode() == Code::Cancelled) {
      caches_->ApplyPendingInvalidation();
      if (Bound() == handlers) announce();
      co_return result.GetError();
    }
    round.Add(handler->ContainerId(), result);
    if (!AreStillBound(handlers)) co_return dropped();
  }
  announce();
  if (!AreStillBound(handlers)) co_return dropped();  // a subscriber may have ended or replaced the containers
  if (round.Failures.empty()) allSynced(round);
  if (round.SyncedContainerIds.empty()) co_return round.Failures.front().Error;
  if (!round.Failures.empty()) round.Status = decltype(round.Status)::PartialFailure;
  co_return round;
}

}  // namespace server
