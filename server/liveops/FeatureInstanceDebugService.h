#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

// For future testers' tools that change the schedule on the server. While the module runs, the client is registered
// with INakamaServer, and the service in the service registry.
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
