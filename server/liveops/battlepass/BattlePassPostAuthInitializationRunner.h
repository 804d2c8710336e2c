#pragma once
#include "server/liveops/PostAuthInitCoordinator.h"
#include "server/liveops/battlepass/BattlePassImpressionApi.h"
#include "server/liveops/battlepass/BattlePassService.h"

namespace server {

// What the battle pass does after a sign-in: like the other features it binds the player's containers, but then it
// chooses one, and syncs only that.
class BattlePassPostAuthInitializationRunner {
 public:
  static base::SharedTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<BattlePassService> service,
      std::shared_ptr<BattlePassFeatureInstanceAssociationCache> associationCache, std::string userId,
      base::CancellationToken token);
};

}  // namespace server
