#pragma once
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// For future testers' tools that change the rewards on the server. Registered in the service registry while the module
// runs.
class IDailyRewardsDebugService {
 public:
  virtual ~IDailyRewardsDebugService() = default;
};
class DailyRewardsDebugService : public IDailyRewardsDebugService {
 public:
  DailyRewardsDebugService(std::shared_ptr<IDailyRewardsDebugClient> debugClient,
                           std::shared_ptr<IDailyRewardsService> service,
                           std::shared_ptr<IDailyRewardsServiceHooks> hooks)
      : debugClient(base::Given(std::move(debugClient), "debugClient")),
        service(base::Given(std::move(service), "service")),
        hooks(base::Given(std::move(hooks), "hooks")) {}

  const std::shared_ptr<IDailyRewardsDebugClient> debugClient;
  const std::shared_ptr<IDailyRewardsService> service;
  const std::shared_ptr<IDailyRewardsServiceHooks> hooks;
};

}  // namespace server
