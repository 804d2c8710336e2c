/*
 * Keeps the daily rewards of the bound containers in step with the server, with one handler per
 * container and one set of caches shared by the handlers. Create builds the service and hands its
 * storage, log and cache types to the base class, MakeHandler supplies the handlers, and
 * PruneCacheToBoundContainers removes stored entries of containers outside the given list. A sync
 * takes a copy of the bound handlers, runs them one after another, and checks after each wait
 * whether that copy is still what is bound. Events are raised only after the whole list has
 * succeeded.
 */
#include "server/liveops/dailyrewards/DailyRewardsService.h"

#include "server/liveops/dailyrewards/DailyRewardsLogger.h"

namespace server {
// The names stand in the order of the enum's values 0 to 4, so RequestFailed is 3.
ENUM_NAMES(DailyRewardError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr LiveOpsTexts texts{
    .stillLive =
        "Storage was invalidated, but the Daily Rewards caches were loaded after the wipe and are still live; keeping "
        "the current bindings.",
    .wasReset =
        "Storage reset (logout or local data clear): dropped the Daily Rewards bindings and caches; the next bind "
        "loads them again.",
    .wasDeleted =
        "Storage was invalidated (account link/switch) and the Daily Rewards caches were deleted: dropped all bindings "
        "and handlers. Call DailyRewardsModule.InitializeAfterAuthenticationAsync again (or BindContainerIds) to "
        "continue with the new owner.",
    .loadInterrupted =
        "Storage was invalidated while a Daily Rewards cache load was in flight; that load is discarded and retried.",
    .loadDiscarded =
        "Discarding a cache load that started before a storage invalidation; the awaiting caller reloads it before "
        "returning.",
    .loadWasDeleted =
        "Discarding a cache load invalidated while its result was being published; the awaiting caller reloads it "
        "before returning.",
    .loadGivenUp =
        "Daily Rewards cache load was discarded by storage invalidations {} times in a row; aborting. Retry once "
        "storage settles.",
    .bindIgnored =
        "BindContainerIds ignored: the Daily Rewards service has shut down. Initialize the module again to get a new "
        "service.",
    .bindAborted =
        "BindContainerIds aborted: the Daily Rewards caches were deleted mid-bind (account link/switch). The teardown "
        "is applied on exit.",
    .syncOutdated =
        "SyncAllAsync finished after the Daily Rewards bindings were dropped (account link/switch or shutdown); "
        "OnInitialized / OnAllSynced are not raised for the previous owner.",
    .handlerThrew = "A Daily Rewards container handler threw during shutdown; continuing teardown.",
};

std::shared_ptr<DailyRewardsService> DailyRewardsService::Create(std::shared_ptr<IDailyRewardsClient> client,
                                                                 std::shared_ptr<INakamaServer> server,
                                                                 std::shared_ptr<IStorageService> storage) {
  // These checks come before the moves below, because a moved shared_ptr is empty.
  base::Given(client, "client");
  base::Given(server, "server");
  base::Given(storage, "storage");
  // Uses new because std::make_shared cannot reach the private constructor.
  const std::shared_ptr<DailyRewardsService> service(new DailyRewardsService(std::move(client), std::move(server)));
  // Runs before the service is returned, so that no caller gets one without its storage and cache
  // types. The data cache sets no loadFailed text, while the pending claims cache does.
  service->Keep(texts, DailyRewardsLog(), std::move(storage),
                {{.type = StorageType::Of<DailyRewardDataCache>(),
                  .flushFailed = "Data cache flush failed: {}",
                  .flushCancelled = "Data cache flush cancelled; coordinator stops without retrying. Pending writes "
                                    "will be picked up by the next flush request."},
                 {.type = StorageType::Of<PendingDailyRewardClaimsCache>(),
                  .loadFailed = "Failed to load pending claims cache: {}",
                  .flushFailed = "Pending-claims cache flush failed: {}",
                  .flushCancelled = "Pending-claims cache flush cancelled; coordinator stops without retrying. Pending "
                                    "writes will be picked up by the next flush request."}});
  return service;
}

std::shared_ptr<DailyRewardContainerHandler> DailyRewardsService::MakeHandler(const std::string& containerId) {
  // The function captures a copy of the server pointer and not the service, so a handler can ask
  // for the sign-in state even if it outlives the service. It asks anew at each call, because the
  // state can change while the handler exists.
  return std::make_shared<DailyRewardContainerHandler>(
      containerId, client_, [server = server_] { return server->IsAuthenticated(); }, caches_);
}

base::FreeTask<> DailyRewardsService::PruneCacheToBoundContainers(std::vector<std::string> containerIds) {
  // The data cache is written only if something was removed. This method does not wait for that
  // write unless pending claims are pruned, too.
  if (ForgetUnbound(containerIds)) caches_->RequestCacheFlush<DailyRewardDataCache>();
  const auto pending = caches_->Get<PendingDailyRewardClaimsCache>();
  if (!pending) co_return;
  // A claim is unbound if its container is not in the list, so an empty list removes every pending
  // claim. With the list {a, b} and claims for a, c and c, two claims go and stale is 2.
  const auto isUnbound = [&](const PendingClaim& claim) {
    return std::ranges::find(containerIds, claim.ContainerId) == containerIds.end();
  };
  std::size_t stale = 0;
  {
    // The inner block ends the lock before the log, the flush request and the co_await below. A
    // lock held over a co_await could be released on another thread, which a mutex does not allow.
    const std::lock_guard lock(pending->Content());
    stale = std::erase_if(pending->Claims, isUnbound);
  }
  if (stale == 0) co_return;
  DailyRewardsLog().Info("PendingClaimsCache: pruned {} stale pending claim(s) for unbound containers.", stale);
  // A full disk is only logged, and does not block the rewards: the next write or bind removes these claims from the
  // file, too.
  caches_->RequestCacheFlush<PendingDailyRewardClaimsCache>();
  co_await caches_->FlushedAsync();
}

base::FreeTask<sdk::Result<bool, DailyRewardError>> DailyRewardsService::SyncAllAsync(base::CancellationToken token) {
  // Drops only the cache flag, so both sync methods follow the same path and return the same
  // result.
  co_return (co_await SyncAllReportingCacheAsync(token)).Result;
}

base::FreeTask<IDailyRewardsSyncCacheReport::Report> DailyRewardsService::SyncAllReportingCacheAsync(
    base::CancellationToken token) {
  // Comes before Bound(), so that the handlers are taken after a waiting storage invalidation was
  // applied.
  caches_->ApplyPendingInvalidation();
  if (!server_->IsAuthenticated() || !client_->IsReady()) {
    co_return Report{
        sdk::Error(DailyRewardError::NotReady,
                   std::string("Daily Rewards is not ready. Initialize the module and authenticate before syncing."))};
  }
  // A copy, because the bindings can change at each co_await below. AreStillBound compares against
  // it.
  const Handlers handlers = Bound();
  if (handlers.empty()) {
    DailyRewardsLog().Warn("SyncAllAsync called with no containers bound. Call BindContainerIds first.");
    // Having nothing to sync counts as success, but neither event is raised.
    co_return Report{true};
  }
  bool usedCache = false;
  for (const auto& handler : handlers) {
    const auto report = co_await handler->SyncReportingCacheAsync(token);
    // The first failure ends the sync. If the second of three containers fails, the third is not
    // asked, and the first keeps what it has received.
    if (report.Result.IsFailure()) co_return Report{report.Result.GetError(), usedCache};
    usedCache = usedCache || report.UsedCache;
    // Value false is no error: the requests worked, but their containers are no longer the bound
    // ones.
    if (!AreStillBound(handlers)) co_return Report{false, usedCache};
  }
  if (IsInitialized()) AnnounceInitialized();
  // Checked again because a subscriber told by the line above may itself bind other containers.
  if (!AreStillBound(handlers)) co_return Report{false, usedCache};
  RaiseLogged(OnAllSynced, DailyRewardsLog(), "OnAllSynced subscriber threw; continuing.");
  co_return Report{true, usedCache};
}

}  // namespace server
