#pragma once
#include "server/core/GrpcNakamaClientBase.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"

namespace server {

class GrpcDailyRewardsClient : public GrpcNakamaClientBase, public IDailyRewardsClient {
 public:
  base::SharedTask<DailyRewardData> SyncAsync(std::string containerId, base::CancellationToken token = {}) override;
};

}  // namespace server
