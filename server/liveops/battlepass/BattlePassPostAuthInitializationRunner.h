#pragma once
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/battlepass/BattlePassImpressionApi.h"

namespace server {

// The battle pass's steps after a sign-in. It binds the player's containers like the other features, but then activates
// one container and syncs only that.
class BattlePassPostAuthInitializationRunner {
 public:
  // If `featureInstanceService` is null, the container is chosen among those that are bound already, or else among the
  // stored ones.
  static base::FreeTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IBattlePassService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<BattlePassFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr);
};

}  // namespace server
