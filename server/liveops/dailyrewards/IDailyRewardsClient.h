#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"

namespace server {

// The calls of the server's service "DailyReward".
class IDailyRewardsClient : public virtual INakamaClient {
 public:
  // None when the server has no data for the container. Fails with InvalidOperation when the server has failed.
  virtual base::SharedTask<std::optional<DailyRewardData>> SyncAsync(std::string containerId,
                                                                     base::CancellationToken token = {}) = 0;
};

// For tools of testers.
class IDailyRewardsDebugClient : public virtual INakamaClient {};

}  // namespace server
