#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/IFeatureInstanceClient.h"

namespace server {

class GrpcFeatureInstanceClient : public GrpcNakamaClientBase, public IFeatureInstanceClient {
 public:
  base::FreeTask<FeatureInstanceListResult> List(base::CancellationToken token = {}) override;
};

}  // namespace server
