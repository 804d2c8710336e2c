/*
 * Declares the daily rewards service, which offers the public service interface, the cache report
 * and the debug hooks as one object. Binding and shutdown come from the LiveOpsService base, while
 * this class adds the sync and two private overrides for the base to call.
 */
#pragma once
#include "server/core/INakamaServer.h"
#include "server/liveops/LiveOpsService.h"
#include "server/liveops/dailyrewards/DailyRewardContainerHandler.h"

namespace server {

// Implements IDailyRewardsService, with one handler for each container.
class DailyRewardsService : public LiveOpsService<IDailyRewardsService, DailyRewardContainerHandler>,
                            public IDailyRewardsSyncCacheReport,
                            public IDailyRewardsServiceHooks {
 public:
  static std::shared_ptr<DailyRewardsService> Create(std::shared_ptr<IDailyRewardsClient> client,
                                                     std::shared_ptr<INakamaServer> server,
                                                     std::shared_ptr<IStorageService> storage);

  base::FreeTask<sdk::Result<bool, DailyRewardError>> SyncAllAsync(base::CancellationToken token = {}) override;
  base::FreeTask<Report> SyncAllReportingCacheAsync(base::CancellationToken token = {}) override;

 private:
  // Private, so that objects come from Create, which also connects the storage. An object built
  // without that step would be incomplete.
  DailyRewardsService(std::shared_ptr<IDailyRewardsClient> client, std::shared_ptr<INakamaServer> server)
      : client_(std::move(client)), server_(std::move(server)) {}
  std::shared_ptr<DailyRewardContainerHandler> MakeHandler(const std::string& containerId) override;
  base::FreeTask<> PruneCacheToBoundContainers(std::vector<std::string> containerIds) override;

  // Shared with the handlers that MakeHandler creates, and fixed for the life of the service.
  const std::shared_ptr<IDailyRewardsClient> client_;
  const std::shared_ptr<INakamaServer> server_;
};

}  // namespace server
