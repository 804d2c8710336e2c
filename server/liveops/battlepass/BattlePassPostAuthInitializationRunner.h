#pragma once
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/battlepass/BattlePassImpressionApi.h"

namespace server {

// What the battle pass does after a sign-in: like the other features it binds the player's containers, but then it
// chooses one, and syncs only that.
class BattlePassPostAuthInitializationRunner {
 public:
  // Without feature instances it syncs what is bound already.
  static base::SharedTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IBattlePassService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<BattlePassFeatureInstanceAssociationCache> associationCache, std::string featureId,
      std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr);
};

}  // namespace server
