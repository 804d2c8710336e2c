/*
 * Declares one gRPC client class for both gifts interfaces, so that a single object can be
 * registered for each.
 */
#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/gifts/IGiftsClient.h"

namespace server {

class GrpcGiftsClient : public GrpcNakamaClientBase, public IGiftsClient, public IGiftsDebugClient {
 public:
  base::FreeTask<std::vector<Gift>> GetPendingGiftsAsync(base::CancellationToken token = {}) override;
};

}  // namespace server
