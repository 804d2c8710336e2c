#include "server/liveops/dailyrewards/DailyRewardsService.h"

#include <algorithm>

#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {
ENUM_NAMES(DailyRewardError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<DailyRewardsService> DailyRewardsService::Create(std::shared_ptr<IDailyRewardsClient> client,
                                                                 std::shared_ptr<INakamaServer> server,
                                                                 std::shared_ptr<IStorageService> storage) {
  const std::shared_ptr<DailyRewardsService> service(new DailyRewardsService(std::move(client), std::move(server)));
  const auto lost = [weak = std::weak_ptr(service)] {
    if (const auto known = weak.lock()) known->Replace({});
  };
  service->caches_ = LiveOpsCaches::Create(
      "Daily Rewards", DailyRewardsLog(), std::move(storage),
      {StorageType::Of<DailyRewardDataCache>(), StorageType::Of<PendingDailyRewardClaimsCache>()}, lost);
  return service;
}

DailyRewardsService::DailyRewardsService(std::shared_ptr<IDailyRewardsClient> client,
                                         std::shared_ptr<INakamaServer> server)
    : client_(std::move(client)), server_(std::move(server)) {}

// ---- the containers ----

DailyRewardsService::Handlers DailyRewardsService::Bound() const {
  const std::lock_guard lock(mutex_);
  return handlers_;
}

IDailyRewardsService::ContainerMap DailyRewardsService::Containers() {
  caches_->ApplyInvalidation();
  ContainerMap containers;
  for (const auto& handler : Bound()) containers[handler->ContainerId()] = handler;
  return containers;
}

bool DailyRewardsService::IsInitialized() {
  return std::ranges::any_of(Containers(), [](const auto& entry) { return entry.second->IsInitialized(); });
}

void DailyRewardsService::Replace(Handlers handlers) {
  Handlers old;
  {
    const std::lock_guard lock(mutex_);
    old = std::exchange(handlers_, std::move(handlers));
    hasInitialized_ = false;
  }
  for (const auto& handler : old) handler->Shutdown();
  OnContainersChanged.Raise();
}

base::SharedTask<> DailyRewardsService::BindContainerIds(std::vector<std::string> containerIds) {
  std::vector<std::string> ids;
  for (std::string& id : containerIds) {
    if (!id.empty() && std::ranges::find(ids, id) == ids.end()) ids.push_back(std::move(id));
  }
  const auto bind = [self = shared_from_this(), ids] { return self->BindAsync(ids); };
  co_await caches_->RunAsync(bind).Anywhere();
}

base::SharedTask<> DailyRewardsService::BindAsync(std::vector<std::string> containerIds) {
  bool isShutDown = false;
  {
    const std::lock_guard lock(mutex_);
    isShutDown = isShutDown_;
  }
  if (isShutDown) {
    DailyRewardsLog().Warn(
        "BindContainerIds ignored: the Daily Rewards service has shut down. Initialize the module again to get a new "
        "service.");
    co_return;
  }
  co_await caches_->FlushedAsync().Anywhere();
  if (!containerIds.empty() && Prune(containerIds)) {
    co_await caches_->FlushNowAsync<PendingDailyRewardClaimsCache>().Anywhere();
  }
  if (caches_->AreGone()) {
    DailyRewardsLog().Warn(
        "BindContainerIds aborted: the Daily Rewards caches were deleted mid-bind (account link/switch).");
    co_return;
  }
  Handlers handlers;
  for (const std::string& id : containerIds) {
    handlers.push_back(std::make_shared<DailyRewardContainerHandler>(
        id, client_, [server = server_] { return server->IsAuthenticated(); }, caches_));
  }
  Replace(std::move(handlers));
}

bool DailyRewardsService::Prune(const std::vector<std::string>& containerIds) {
  const auto data = caches_->Get<DailyRewardDataCache>();
  const auto pending = caches_->Get<PendingDailyRewardClaimsCache>();
  if (!data || !pending) return false;
  const auto isUnbound = [&](const std::string& id) {
    return std::ranges::find(containerIds, id) == containerIds.end();
  };
  std::size_t pruned = 0;
  {
    const std::lock_guard lock(data->Content());
    pruned = std::erase_if(data->DataByContainerId, [&](const auto& entry) { return isUnbound(entry.first); });
  }
  if (pruned > 0) {
    DailyRewardsLog().Info("Cache: pruned {} stale container(s) no longer bound.", pruned);
    caches_->RequestFlush<DailyRewardDataCache>();
  }
  const std::lock_guard lock(pending->Content());
  return std::erase_if(pending->Claims, [&](const PendingClaim& claim) { return isUnbound(claim.ContainerId); }) > 0;
}

// ---- syncing ----

base::SharedTask<sdk::Result<bool, DailyRewardError>> DailyRewardsService::SyncAllAsync(base::CancellationToken token) {
  co_return (co_await SyncAllReportingCacheAsync(token).Anywhere()).Result;
}

base::SharedTask<DailyRewardsService::SyncAllReport> DailyRewardsService::SyncAllReportingCacheAsync(
    base::CancellationToken token) {
  caches_->ApplyInvalidation();
  if (!server_->IsAuthenticated() || !client_->IsReady()) {
    co_return SyncAllReport{
        sdk::Error(DailyRewardError::NotReady, std::string("Daily Rewards is not ready. Initialize the "
                                                           "module and authenticate before syncing."))};
  }
  const Handlers handlers = Bound();
  if (handlers.empty()) {
    DailyRewardsLog().Warn("SyncAllAsync called with no containers bound. Call BindContainerIds first.");
    co_return SyncAllReport{true};
  }
  const int generation = caches_->Generation();
  bool usedCache = false;
  for (const auto& handler : handlers) {
    const auto outcome = co_await handler->SyncAsync(token).Anywhere();
    if (outcome.Result.IsFailure()) co_return SyncAllReport{outcome.Result.GetError(), usedCache};
    usedCache = usedCache || outcome.UsedCache;
    caches_->ApplyInvalidation();
    if (generation == caches_->Generation()) continue;
    DailyRewardsLog().Warn(
        "SyncAllAsync finished after the Daily Rewards bindings were dropped (account link/switch or shutdown); "
        "OnInitialized / OnAllSynced are not raised for the previous owner.");
    co_return SyncAllReport{false, usedCache};
  }
  bool isFirst = false;
  {
    const std::lock_guard lock(mutex_);
    isFirst = !std::exchange(hasInitialized_, true);
  }
  if (isFirst) OnInitialized.Raise();
  OnAllSynced.Raise();
  co_return SyncAllReport{true, usedCache};
}

// ---- the end ----

base::SharedTask<> DailyRewardsService::ApplyEmptyOnlineSnapshotAsync(base::CancellationToken token) {
  token.ThrowIfCancelled();
  const auto forget = [caches = caches_]() -> base::SharedTask<> {
    const auto data = caches->Get<DailyRewardDataCache>();
    {
      const std::lock_guard lock(data->Content());
      if (data->DataByContainerId.empty()) co_return;
      data->DataByContainerId.clear();
    }
    co_await caches->FlushNowAsync<DailyRewardDataCache>().Anywhere();
  };
  co_await caches_->RunAsync(forget).Anywhere();
}

base::SharedTask<> DailyRewardsService::ShutdownAsync() {
  {
    const std::lock_guard lock(mutex_);
    isShutDown_ = true;
  }
  OnContainersChanged.RemoveAll();
  OnInitialized.RemoveAll();
  OnAllSynced.RemoveAll();
  co_await caches_->CloseAsync().Anywhere();
  Replace({});
}

}  // namespace server
