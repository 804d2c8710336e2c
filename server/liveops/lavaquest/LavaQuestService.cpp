#include "server/liveops/lavaquest/LavaQuestService.h"

#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {
ENUM_NAMES(LavaQuestError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<LavaQuestService> LavaQuestService::Create(LavaQuestNeeds needs,
                                                           std::shared_ptr<IStorageService> storage) {
  const std::shared_ptr<LavaQuestService> service(new LavaQuestService(std::move(needs)));
  service->Keep("Lava Quest", LavaQuestLog(), std::move(storage));
  return service;
}

base::SharedTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> LavaQuestService::SyncAllAsync(
    base::CancellationToken token) {
  const auto ended = [this](const LavaQuestSyncAllResult& round, bool isWhole) {
    if (!round.SyncedContainerIds.empty() && IsInitialized()) AnnounceInitialized();
    if (isWhole && round.Failures.empty() && round.CachedContainerIds.empty()) OnAllSynced.Raise();
  };
  return SyncEachAsync<LavaQuestSyncAllResult, LavaQuestError>(ended, std::move(token));
}

}  // namespace server
