#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"

// For future testers' tools that change a tournament on the server. While the module runs, the client is registered
// with INakamaServer, and the service in the service registry.
namespace server {

class IStreakTournamentDebugClient : public virtual INakamaClient {};
class GrpcStreakTournamentDebugClient : public GrpcNakamaClientBase, public IStreakTournamentDebugClient {};

class IStreakTournamentDebugService {
 public:
  virtual ~IStreakTournamentDebugService() = default;
};
class StreakTournamentDebugService : public IStreakTournamentDebugService {
 public:
  StreakTournamentDebugService(std::shared_ptr<IStreakTournamentDebugClient> debugClient,
                               std::shared_ptr<IStreakTournamentServiceHooks> hooks,
                               std::function<bool()> isOnlineReady)
      : debugClient(base::Given(std::move(debugClient), "debugClient")),
        hooks(base::Given(std::move(hooks), "hooks")),
        isOnlineReady(base::Given(std::move(isOnlineReady), "isOnlineReady")) {}

  const std::shared_ptr<IStreakTournamentDebugClient> debugClient;
  const std::shared_ptr<IStreakTournamentServiceHooks> hooks;
  const std::function<bool()> isOnlineReady;
};

}  // namespace server
