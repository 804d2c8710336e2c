#pragma once
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/dailyrewards/DailyRewardsImpressionApi.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// What the daily rewards do after a sign-in: they bind the player's containers and sync them all.
class DailyRewardsPostAuthInitializationRunner {
 public:
  // Without feature instances it syncs what is bound already.
  static base::SharedTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IDailyRewardsService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<DailyRewardFeatureInstanceAssociationCache> associationCache, std::string userId,
      base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr);

  // Whether all containers have the server's state. Failures that the game can live with are logged.
  static base::SharedTask<bool> SyncAllOrLogAsync(std::shared_ptr<IDailyRewardsService> service,
                                                  base::CancellationToken token);
};

}  // namespace server
