#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentImpressionApi.h"

namespace server {

// The tournament's steps after a sign-in: bind the player's containers (create a handler for each), then sync them.
class StreakTournamentPostAuthInitializationRunner {
 public:
  // If `featureInstanceService` is null, syncs the containers that are bound already. If there are none, first binds
  // those that are stored on the device. If `associationCache` is null, analytics get no feature instance.
  // `syncRoundTimeout` limits the sync, in seconds.
  static base::FreeTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IStreakTournamentService> service,
      std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr,
      double syncRoundTimeout = DefaultSyncRoundTimeout);
};

}  // namespace server
