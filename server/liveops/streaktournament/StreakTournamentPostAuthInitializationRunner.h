#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentImpressionApi.h"

namespace server {

// What the tournament does after a sign-in: it binds the player's containers and syncs them all.
class StreakTournamentPostAuthInitializationRunner {
 public:
  // Without feature instances it syncs what is bound already; without associations the analytics learn of no feature
  // instance. The time is for the sync, in seconds.
  static base::SharedTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IStreakTournamentService> service,
      std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr,
      double syncRoundTimeout = DefaultSyncRoundTimeout);
};

}  // namespace server
