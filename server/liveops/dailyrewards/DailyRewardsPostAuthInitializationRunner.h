#pragma once
#include "server/liveops/PostAuthInitialization.h"
#include "server/liveops/dailyrewards/DailyRewardsImpressionApi.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

// The daily rewards' steps after a sign-in: bind the player's containers (create a handler for each), then sync them.
class DailyRewardsPostAuthInitializationRunner {
 public:
  // If `featureInstanceService` is null, syncs the containers that are bound already. If there are none, first binds
  // those that are stored on the device.
  static base::FreeTask<PostAuthInitStatus> RunAsync(
      std::shared_ptr<IDailyRewardsService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
      std::shared_ptr<DailyRewardFeatureInstanceAssociationCache> associationCache, std::string userId,
      base::CancellationToken token, std::function<bool()> isCurrentUser = nullptr);

  // Returns whether all containers have the server's state. Failures that the game can live with are logged.
  static base::FreeTask<bool> SyncAllOrLogAsync(std::shared_ptr<IDailyRewardsService> service,
                                                base::CancellationToken token);
};

}  // namespace server
