#include "server/liveops/lavaquest/LavaQuestService.h"

#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {
ENUM_NAMES(LavaQuestError, Success, NotReady, Cancelled, RequestFailed, InvalidArgument)

std::shared_ptr<LavaQuestService> LavaQuestService::Create(LavaQuestNeeds needs,
                                                           std::shared_ptr<IStorageService> storage) {
  base::Given(needs.client, "client");
  base::Given(needs.isOnlineReady, "isOnlineReady");
  base::Given(storage, "storage");
  base::Given(needs.trustedTime, "trustedTimeService");
  const std::shared_ptr<LavaQuestService> service(new LavaQuestService(std::move(needs)));
  service->Keep("Lava Quest", LavaQuestLog(), std::move(storage));
  return service;
}

base::SharedTask<> LavaQuestService::BindContainerIds(std::vector<std::string> containerIds,
                                                      base::CancellationToken token) {
  LavaQuestRpcTrace::Log(base::Format("BindContainerIds rawCount={}", containerIds.size()));
  std::vector<std::string> ids = Distinct(std::move(containerIds));
  LavaQuestRpcTrace::Log(base::Format("BindContainerIds normalizedCount={} ids=[{}]", ids.size(), JoinedIds(ids)));
  return LiveOpsService::BindContainerIds(std::move(ids), std::move(token));
}

base::SharedTask<sdk::Result<LavaQuestSyncAllResult, LavaQuestError>> LavaQuestService::SyncAllAsync(
    base::CancellationToken token) {
  LavaQuestRpcTrace::Log(base::Format("SyncAllAsync boundContainerCount={}", Containers().size()));
  const auto ended = [this](const LavaQuestSyncAllResult& round, bool isWhole) {
    if (!round.SyncedContainerIds.empty() && IsInitialized()) AnnounceInitialized();
    if (isWhole && round.Failures.empty() && round.CachedContainerIds.empty()) {
      RaiseLogged(OnAllSynced, LavaQuestLog(), "OnAllSynced subscriber threw; continuing.");
    }
  };
  return SyncEachAsync<LavaQuestSyncAllResult, LavaQuestError>(ended, std::move(token));
}

}  // namespace server
