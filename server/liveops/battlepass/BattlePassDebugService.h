#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/liveops/battlepass/IBattlePassService.h"

// For testers' tools outside this game, which change a season on the server. While the module runs, the client is
// registered with INakamaServer, and the service in the service registry.
namespace server {

class IBattlePassDebugClient : public virtual INakamaClient {};
class GrpcBattlePassDebugClient : public GrpcNakamaClientBase, public IBattlePassDebugClient {
 public:
  void Initialize(const std::shared_ptr<INakamaServer>& server) override {
    GrpcNakamaClientBase::Initialize(server);
    BattlePassLog().Info("GrpcBattlePassDebugClient initialized");
  }
};

class IBattlePassDebugService {
 public:
  virtual ~IBattlePassDebugService() = default;
};
class IBattlePassDataInspection {
 public:
  virtual ~IBattlePassDataInspection() = default;
  virtual IBattlePassContainer::Data CurrentData() const = 0;  // the active season's data; may be null
};
class BattlePassDebugService : public IBattlePassDebugService, public IBattlePassDataInspection {
 public:
  BattlePassDebugService(std::shared_ptr<IBattlePassDebugClient> debugClient,
                         std::shared_ptr<IBattlePassService> service, std::shared_ptr<IBattlePassServiceHooks> hooks)
      : debugClient(base::Given(std::move(debugClient), "debugClient")),
        service(base::Given(std::move(service), "service")),
        hooks(base::Given(std::move(hooks), "hooks")) {}

  IBattlePassContainer::Data CurrentData() const override {
    const auto containers = service->Containers();
    const auto active = containers.find(service->ActiveContainerId());
    return active != containers.end() ? active->second->CurrentData() : nullptr;
  }

  const std::shared_ptr<IBattlePassDebugClient> debugClient;
  const std::shared_ptr<IBattlePassService> service;
  const std::shared_ptr<IBattlePassServiceHooks> hooks;
};

}  // namespace server
