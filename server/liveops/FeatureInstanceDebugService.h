#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

// For the testers' tools that change the schedule on the server. The client and the service are registered in the
// service registry while the module runs.
namespace server {

class IFeatureInstanceDebugClient : public virtual INakamaClient {};
class GrpcFeatureInstanceDebugClient : public GrpcNakamaClientBase, public IFeatureInstanceDebugClient {};

class IFeatureInstanceDebugService {
 public:
  virtual ~IFeatureInstanceDebugService() = default;
};
class FeatureInstanceDebugService : public IFeatureInstanceDebugService {
 public:
  explicit FeatureInstanceDebugService(std::shared_ptr<IFeatureInstanceDebugClient> client)
      : client(base::Given(std::move(client), "client")) {}
  const std::shared_ptr<IFeatureInstanceDebugClient> client;
};

}  // namespace server
