#include "server/liveops/streaktournament/StreakTournamentService.h"

#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {
ENUM_NAMES(StreakTournamentError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<StreakTournamentService> StreakTournamentService::Create(StreakTournamentNeeds needs,
                                                                         std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  base::Given(needs.trustedTime, "trustedTimeService");
  const std::shared_ptr<StreakTournamentService> service(new StreakTournamentService(std::move(needs)));
  service->Keep("Streak Tournament", StreakTournamentLog(), std::move(storage));
  return service;
}

base::SharedTask<> StreakTournamentService::BindAsync(std::vector<std::string> containerIds, bool isListed,
                                                      base::CancellationToken token) {
  ApplyCacheSchemaMigration();
  const auto idOf = [](const auto& handler) { return handler->ContainerId(); };
  if (std::ranges::equal(Bound(), containerIds, {}, idOf)) {
    for (const auto& handler : Bound()) {
      if (isListed && !handler->IsListed.exchange(true)) handler->ReportPendingEnd();
    }
    co_return;
  }
  co_await LiveOpsService::BindAsync(std::move(containerIds), isListed, std::move(token)).Anywhere();
  for (const auto& handler : Bound()) handler->EmitPendingRaceFinishedIfNeeded();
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
  caches_->RequestFlush<StreakTournamentDataCache>();
}

std::optional<base::Date> StreakTournamentService::TryGetLastSyncAnchorUtc(const std::string& containerId) const {
  const auto cache = caches_->Get<StreakTournamentDataCache>();
  if (!cache) return {};
  const std::lock_guard lock(cache->Content());
  const auto found = cache->LastSyncTrustedAtUtcByContainerId.find(containerId);
  return found != cache->LastSyncTrustedAtUtcByContainerId.end() ? std::optional(found->second) : std::nullopt;
}

base::SharedTask<sdk::Result<StreakTournamentSyncAllResult, StreakTournamentError>>
StreakTournamentService::SyncAllAsync(base::CancellationToken token) {
  const auto ended = [this](const StreakTournamentSyncAllResult& round, bool isWhole) {
    const bool isAnyOnline =
        round.SyncedContainerIds.size() > round.CachedContainerIds.size() + round.OnlineRequiredContainerIds.size();
    if (isAnyOnline && IsInitialized()) AnnounceInitialized();
    if (isWhole && round.Failures.empty()) {
      RaiseLogged(OnAllSynced, StreakTournamentLog(), "OnAllSynced subscriber threw; continuing.", isAnyOnline);
    }
  };
  return SyncEachAsync<StreakTournamentSyncAllResult, StreakTournamentError>(ended, std::move(token));
}

}  // namespace server
