#pragma once
#include "server/core/calls/GrpcNakamaClientBase.h"
#include "server/liveops/streaktournament/IStreakTournamentClient.h"

namespace server {

class GrpcStreakTournamentClient : public GrpcNakamaClientBase, public IStreakTournamentClient {
 public:
  base::FreeTask<StreakTournamentClientSyncResult> SyncAsync(StreakTournamentSyncInput input,
                                                             base::CancellationToken token = {}) override;
};

}  // namespace server
