#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"

// For future testers' tools that change a quest on the server. While the module runs, the client is registered with
// INakamaServer, and the service in the service registry.
namespace server {

class ILavaQuestDebugClient : public virtual INakamaClient {};
class GrpcLavaQuestDebugClient : public GrpcNakamaClientBase, public ILavaQuestDebugClient {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override {
    GrpcNakamaClientBase::Initialize(server);
    LavaQuestLog().Info("GrpcLavaQuestDebugClient initialized");
  }
};

class ILavaQuestDebugService {
 public:
  virtual ~ILavaQuestDebugService() = default;
};
class LavaQuestDebugService : public ILavaQuestDebugService {
 public:
  LavaQuestDebugService(std::shared_ptr<ILavaQuestDebugClient> debugClient,
                        std::shared_ptr<ILavaQuestServiceHooks> hooks)
      : debugClient(base::Given(std::move(debugClient), "debugClient")),
        hooks(base::Given(std::move(hooks), "hooks")) {}

  const std::shared_ptr<ILavaQuestDebugClient> debugClient;
  const std::shared_ptr<ILavaQuestServiceHooks> hooks;
};

}  // namespace server
