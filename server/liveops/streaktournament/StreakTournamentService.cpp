#include "server/liveops/streaktournament/StreakTournamentService.h"

#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {
ENUM_NAMES(StreakTournamentError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

static constexpr LiveOpsTexts texts{
    .stillLive =
        "Storage was invalidated, but the Streak Tournament cache was loaded after the wipe and is still live; keeping "
        "the current bindings.",
    .wasReset =
        "Storage reset (logout or local data clear): dropped the Streak Tournament bindings and caches; the next bind "
        "loads them again.",
    .wasDeleted =
        "Storage was invalidated (account link/switch) and the Streak Tournament cache was deleted: dropped all "
        "bindings and handlers. Call StreakTournamentModule.InitializeAfterAuthenticationAsync again (or "
        "BindContainerIds) to continue with the new owner.",
    .loadInterrupted =
        "Storage was invalidated while a Streak Tournament cache load was in flight; that load is discarded and "
        "retried.",
    .loadDiscarded =
        "Discarding a cache load that started before a storage invalidation; the awaiting caller reloads it before "
        "returning.",
    .loadWasDeleted =
        "Discarding a cache load invalidated while its result was being published; the awaiting caller reloads it "
        "before returning.",
    .loadGivenUp =
        "Streak Tournament cache load was discarded by storage invalidations {} times in a row; aborting. Retry once "
        "storage settles.",
    .bindIgnored =
        "BindContainerIds ignored: the Streak Tournament service has shut down. Initialize the module again to get a "
        "new service.",
    .bindAborted =
        "BindContainerIds aborted: the Streak Tournament cache was deleted mid-bind (account link/switch). The "
        "teardown is applied on exit.",
    .syncOutdated =
        "SyncAllAsync finished after the Streak Tournament bindings were dropped (account link/switch or shutdown); "
        "OnInitialized / OnAllSynced are not raised for the previous owner.",
    .syncCancelled = "Streak Tournament sync was cancelled.",
    .notReady =
        "Streak Tournament is not ready. Initialize the module and authenticate before using server operations.",
    .notReadyButKept = "Sync skipped for container '{}' because Streak Tournament is not ready; using cached data.",
    .handlerThrew = "A Streak Tournament container handler threw during teardown; continuing.",
};

std::shared_ptr<StreakTournamentService> StreakTournamentService::Create(StreakTournamentNeeds needs,
                                                                         std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  base::Given(needs.trustedTime, "trustedTimeService");
  const std::shared_ptr<StreakTournamentService> service(new StreakTournamentService(std::move(needs)));
  service->Keep(texts, StreakTournamentLog(), std::move(storage), {{StorageType::Of<StreakTournamentDataCache>()}},
                service->needs_->trustedTime);
  return service;
}

static bool AreSame(const auto& handlers, const std::vector<std::string>& containerIds) {
  return std::ranges::equal(handlers, containerIds, {}, [](const auto& handler) { return handler->ContainerId(); });
}

bool StreakTournamentService::AreBoundAlready(const std::vector<std::string>& containerIds) const {
  const Handlers bound = Bound();
  return AreSame(bound, containerIds) &&
         std::ranges::all_of(bound, [](const auto& one) { return one->IsListed.load(); });
}

base::FreeTask<> StreakTournamentService::BindAsync(std::vector<std::string> containerIds, bool isListed,
                                                    base::CancellationToken token) {
  if (!MayBind()) co_return;
  ApplyCacheSchemaMigration();
  if (AreSame(Bound(), containerIds)) {
    for (const auto& handler : Bound()) {
      if (isListed && !handler->IsListed.exchange(true)) handler->ReportPending();
    }
    co_return;
  }
  co_await LiveOpsService::BindAsync(std::move(containerIds), isListed, std::move(token));
  for (const auto& handler : Bound()) {
    try {
      handler->EmitPendingRaceFinishedIfNeeded();
    } catch (...) {
      StreakTournamentLog().Exception(std::current_exception(), "EmitPendingRaceFinishedIfNeeded threw; continuing.");
    }
  }
}

base::FreeTask<> StreakTournamentService::PruneCacheToBoundContainers(std::vector<std::string> containerIds) {
  if (ForgetUnbound(containerIds)) caches_->RequestCacheFlush<StreakTournamentDataCache>();
  co_return;
}

base::FreeTask<> StreakTournamentService::ForgetAllAsync() {
  ApplyCacheSchemaMigration();
  return LiveOpsService::ForgetAllAsync();
}

void StreakTournamentService::ApplyCacheSchemaMigration() {
  constexpr int supported = 1;
  const auto cache = caches_->Get<StreakTournamentDataCache>();
  if (!cache || std::exchange(migrated_, cache).lock() == cache) return;
  {
    const std::lock_guard lock(cache->Content());
    if (cache->SchemaVersion > supported) {
      StreakTournamentLog().Warn(
          "Streak tournament cache schema version {} is newer than supported {}; skipping migration.",
          cache->SchemaVersion, supported);
    }
    if (cache->SchemaVersion >= supported) return;
    cache->SchemaVersion = supported;
  }
  caches_->RequestCacheFlush<StreakTournamentDataCache>();
}

std::optional<base::Date> StreakTournamentService::TryGetLastSyncAnchorUtc(const std::string& containerId) const {
  const auto cache = caches_->Get<StreakTournamentDataCache>();
  if (!cache) return {};
  const std::lock_guard lock(cache->Content());
  const auto found = cache->LastSyncTrustedAtUtcByContainerId.find(containerId);
  return found != cache->LastSyncTrustedAtUtcByContainerId.end() ? std::optional(found->second) : std::nullopt;
}

base::FreeTask<sdk::Result<StreakTournamentSyncAllResult, StreakTournamentError>> StreakTournamentService::SyncAllAsync(
    base::CancellationToken token) {
  const auto isAnyOnline = [](const StreakTournamentSyncAllResult& round) {
    return round.SyncedContainerIds.size() > round.CachedContainerIds.size() + round.OnlineRequiredContainerIds.size();
  };
  const auto allSynced = [this, isAnyOnline](const StreakTournamentSyncAllResult& round) {
    RaiseLogged(OnAllSynced, StreakTournamentLog(), "OnAllSynced subscriber threw; continuing.", isAnyOnline(round));
  };
  return SyncEachAsync<StreakTournamentSyncAllResult, StreakTournamentError>(isAnyOnline, allSynced, std::move(token));
}

}  // namespace server
