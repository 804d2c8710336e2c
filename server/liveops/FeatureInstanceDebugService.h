#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"

// Meant for testers' tools that change the schedule of live features on the server. There are no such calls yet. The
// service is registered in the service registry while FeatureInstanceModule runs, the client with INakamaServer.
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
