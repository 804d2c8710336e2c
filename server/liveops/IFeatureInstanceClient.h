#pragma once
#include "server/core/calls/INakamaClient.h"
#include "server/liveops/FeatureInstance.h"

namespace server {

// Calls the server's service "FeatureInstanceService".
class IFeatureInstanceClient : public virtual INakamaClient {
 public:
  virtual base::FreeTask<FeatureInstanceListResult> List(base::CancellationToken token = {}) = 0;
};

}  // namespace server
