#include "server/liveops/dailyrewards/DailyRewardsService.h"

#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {
ENUM_NAMES(DailyRewardError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<DailyRewardsService> DailyRewardsService::Create(std::shared_ptr<IDailyRewardsClient> client,
                                                                 std::shared_ptr<INakamaServer> server,
                                                                 std::shared_ptr<IStorageService> storage) {
  base::Given(client, "client");
  base::Given(server, "server");
  base::Given(storage, "storage");
  const std::shared_ptr<DailyRewardsService> service(new DailyRewardsService(std::move(client), std::move(server)));
  service->Keep("Daily Rewards", DailyRewardsLog(), std::move(storage),
                {StorageType::Of<PendingDailyRewardClaimsCache>()});
  return service;
}

std::shared_ptr<DailyRewardContainerHandler> DailyRewardsService::MakeHandler(const std::string& containerId) {
  return std::make_shared<DailyRewardContainerHandler>(
      containerId, client_, [server = server_] { return server->IsAuthenticated(); }, caches_);
}

base::SharedTask<> DailyRewardsService::PruneAsync(std::vector<std::string> containerIds) {
  co_await LiveOpsService::PruneAsync(containerIds).Anywhere();
  const auto pending = caches_->Get<PendingDailyRewardClaimsCache>();
  if (!pending) co_return;
  const auto isUnbound = [&](const PendingClaim& claim) {
    return std::ranges::find(containerIds, claim.ContainerId) == containerIds.end();
  };
  {
    const std::lock_guard lock(pending->Content());
    if (std::erase_if(pending->Claims, isUnbound) == 0) co_return;
  }
  co_await caches_->FlushNowAsync<PendingDailyRewardClaimsCache>().Anywhere();
}

base::SharedTask<sdk::Result<bool, DailyRewardError>> DailyRewardsService::SyncAllAsync(base::CancellationToken token) {
  co_return (co_await SyncAllReportingCacheAsync(token).Anywhere()).Result;
}

base::SharedTask<DailyRewardsService::SyncAllReport> DailyRewardsService::SyncAllReportingCacheAsync(
    base::CancellationToken token) {
  caches_->ApplyInvalidation();
  if (!server_->IsAuthenticated() || !client_->IsReady()) {
    co_return SyncAllReport{
        sdk::Error(DailyRewardError::NotReady,
                   std::string("Daily Rewards is not ready. Initialize the module and authenticate before syncing."))};
  }
  const Handlers handlers = Bound();
  if (handlers.empty()) {
    DailyRewardsLog().Warn("SyncAllAsync called with no containers bound. Call BindContainerIds first.");
    co_return SyncAllReport{true};
  }
  bool usedCache = false;
  for (const auto& handler : handlers) {
    const auto result = co_await handler->SyncAsync(token).Anywhere();
    if (result.IsFailure()) co_return SyncAllReport{result.GetError(), usedCache};
    usedCache = usedCache || result.Value().FromCache;
    if (!AreStillBound(handlers)) co_return SyncAllReport{false, usedCache};
  }
  AnnounceInitialized();
  RaiseLogged(OnAllSynced, DailyRewardsLog(), "OnAllSynced subscriber threw; continuing.");
  co_return SyncAllReport{true, usedCache};
}

}  // namespace server
