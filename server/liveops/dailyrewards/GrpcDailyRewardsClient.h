/*
 * Declares the gRPC client that fetches daily rewards, and a separate debug client that adds no
 * calls to the common gRPC base.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/dailyrewards/IDailyRewardsClient.h"

namespace server {

class GrpcDailyRewardsClient : public GrpcNakamaClientBase, public IDailyRewardsClient {
 public:
  base::FreeTask<std::optional<DailyRewardData>> SyncAsync(std::string containerId,
                                                           base::CancellationToken token = {}) override;
};

class GrpcDailyRewardsDebugClient : public GrpcNakamaClientBase, public IDailyRewardsDebugClient {};

}  // namespace server
