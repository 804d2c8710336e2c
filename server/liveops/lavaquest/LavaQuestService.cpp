#include "server/liveops/lavaquest/LavaQuestService.h"

#include "base/Letters.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {
ENUM_NAMES(LavaQuestError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr LiveOpsTexts texts{
    .stillLive =
        "Storage was invalidated, but the Lava Quest cache was loaded after the wipe and is still live; keeping the "
        "current bindings.",
    .wasReset =
        "Storage reset (logout or local data clear): dropped the Lava Quest bindings and caches; the next bind loads "
        "them again.",
    .wasDeleted =
        "Storage was invalidated (account link/switch) and the Lava Quest cache was deleted: dropped all bindings and "
        "handlers. Call LavaQuestModule.InitializeAfterAuthenticationAsync again (or BindContainerIds) to continue "
        "with the new owner.",
    .loadInterrupted =
        "Storage was invalidated while a Lava Quest cache load was in flight; that load is discarded and retried.",
    .loadDiscarded =
        "Discarding a Lava Quest cache load that started before a storage invalidation; the awaiting caller reloads it "
        "before returning.",
    .loadGivenUp =
        "Lava Quest cache load was discarded by storage invalidations {} times in a row; aborting. Retry once storage "
        "settles.",
    .bindIgnored =
        "BindContainerIds ignored: the Lava Quest service has shut down. Initialize the module again to get a new "
        "service.",
    .bindAborted =
        "BindContainerIds aborted: the Lava Quest cache was deleted or released mid-bind (account link/switch or "
        "shutdown). The teardown is applied on exit.",
    .syncOutdated =
        "SyncAllAsync finished after the Lava Quest bindings were dropped (account link/switch or shutdown); "
        "OnInitialized / OnAllSynced are not raised for the previous owner.",
    .syncCancelled = "Lava Quest sync was cancelled.",
    .notReady = "Lava Quest is not ready. Initialize the module and authenticate before using server operations.",
    .notReadyButKept = "Sync skipped for container '{}' because Lava Quest is not ready; using cached data.",
};

std::shared_ptr<LavaQuestService> LavaQuestService::Create(LavaQuestNeeds needs,
                                                           std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  base::Given(needs.trustedTime, "trustedTimeService");
  const std::shared_ptr<LavaQuestService> service(new LavaQuestService(std::move(needs)));
  service->Keep(texts, LavaQuestLog(), std::move(storage), {{StorageType::Of<LavaQuestDataCache>()}},
                service->needs_->trustedTime);
  service->caches_->HeedEveryInvalidation();
  return service;
}

base::FreeTask<> LavaQuestService::BindContainerIds(std::vector<std::string> containerIds,
                                                    base::CancellationToken token) {
  LavaQuestRpcTrace::Log(base::Format("BindContainerIds rawCount={}", containerIds.size()));
  std::vector<std::string> ids = Distinct(std::move(containerIds));
  LavaQuestRpcTrace::Log(base::Format("BindContainerIds normalizedCount={} ids=[{}]", ids.size(), base::Joined(ids)));
  ++binds_;
  if (!token.IsCancelled()) Hide();
  const auto self = shared_from_this();  // the caller may release the service when it cancels
  const auto binding = co_await base::Settled(LiveOpsService::BindContainerIds(std::move(ids), token));
  const bool isLast = --binds_ == 0;
  if (isLast && binding.WasCancelled() && token.IsCancelled()) ShowAgain();
  if (binding.Failure()) std::rethrow_exception(binding.Failure());
}

base::FreeTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> LavaQuestService::SyncAllAsync(
    base::CancellationToken token) {
  LavaQuestRpcTrace::Log(base::Format("SyncAllAsync boundContainerCount={}", Containers().size()));
  const auto isAnySynced = [](const LavaQuestSyncAllResult& round) { return !round.SyncedContainerIds.empty(); };
  const auto allSynced = [this](const LavaQuestSyncAllResult& round) {
    if (!round.CachedContainerIds.empty()) return;
    RaiseLogged(OnAllSynced, LavaQuestLog(), "OnAllSynced subscriber threw; continuing.");
  };
  return SyncEachAsync<LavaQuestSyncAllResult, LavaQuestError>(isAnySynced, allSynced, std::move(token));
}

}  // namespace server
