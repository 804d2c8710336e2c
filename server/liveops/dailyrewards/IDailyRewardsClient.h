#pragma once
#include "server/core/INakamaClient.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"

namespace server {

// The calls of the server's service "DailyReward".
class IDailyRewardsClient : public virtual INakamaClient {
 public:
  // Fails with InvalidOperation when the server has failed, and with LiveOpsInvalidResultException when it has no data.
  virtual base::SharedTask<DailyRewardData> SyncAsync(std::string containerId, base::CancellationToken token = {}) = 0;
};

}  // namespace server
