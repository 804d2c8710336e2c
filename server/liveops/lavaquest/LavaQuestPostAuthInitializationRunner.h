#pragma once
#include "server/liveops/LiveOpsModule.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestImpressionApi.h"

namespace server {

// What the quest does after a sign-in: it binds the player's containers and syncs them all.
class LavaQuestPostAuthInitializationRunner {
 public:
  // Without feature instances it syncs what is bound already. The time is for the sync, in seconds.
  static base::SharedTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<ILavaQuestService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<LavaQuestFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr,
      double syncRoundTimeout = DefaultSyncRoundTimeout);
};

}  // namespace server
