#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestImpressionApi.h"

namespace server {

// The quest's steps after a sign-in: bind the player's containers (create a handler for each), then sync them.
class LavaQuestPostAuthInitializationRunner {
 public:
  // If `featureInstanceService` is null, syncs the containers that are bound already. If there are none, first binds
  // those that are stored on the device. `syncRoundTimeout` limits the sync, in seconds.
  static base::FreeTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<ILavaQuestService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<LavaQuestFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr,
      double syncRoundTimeout = DefaultSyncRoundTimeout);
};

}  // namespace server
