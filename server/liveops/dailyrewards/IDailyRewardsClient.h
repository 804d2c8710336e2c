#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"

namespace server {

// Calls the server's service "DailyReward".
class IDailyRewardsClient : public virtual INakamaClient {
 public:
  // Returns empty if the server has no data for the container. Fails with InvalidOperation if the server's answer
  // reports an error.
  virtual base::FreeTask<std::optional<DailyRewardData>> SyncAsync(std::string containerId,
                                                                   base::CancellationToken token = {}) = 0;
};

// An empty interface, by which testers' tools get their own client of this service.
class IDailyRewardsDebugClient : public virtual INakamaClient {};

}  // namespace server
