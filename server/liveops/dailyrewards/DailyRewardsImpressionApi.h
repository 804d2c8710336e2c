#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/FeatureInstance.h"
#include "server/liveops/dailyrewards/DailyRewardTrackerRegistry.h"
#include "server/liveops/dailyrewards/IDailyRewardsService.h"

namespace server {

class IDailyRewardFeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {};
class DailyRewardFeatureInstanceAssociationCache : public FeatureInstanceAssociationCache,
                                                   public IDailyRewardFeatureInstanceAssociationCache {};

// For reports to analytics when the player sees the rewards. Has no functions yet. Registered in the service registry
// while the module runs.
class IDailyRewardsImpressionApi {
 public:
  virtual ~IDailyRewardsImpressionApi() = default;
};
class DailyRewardsImpressionApi : public IDailyRewardsImpressionApi {
 public:
  using ServiceResolver = std::function<std::shared_ptr<IDailyRewardsService>()>;
  DailyRewardsImpressionApi(std::shared_ptr<DailyRewardTrackerRegistry> registry,
                            std::shared_ptr<IDailyRewardFeatureInstanceAssociationCache> featureInstanceCache,
                            ServiceResolver resolveDailyRewardsService = nullptr)
      : registry(base::Given(std::move(registry), "registry")),
        featureInstanceCache(base::Given(std::move(featureInstanceCache), "featureInstanceCache")),
        resolveDailyRewardsService(resolveDailyRewardsService
                                       ? std::move(resolveDailyRewardsService)
                                       : sdk::MorvikTevlaServices::TryGet<IDailyRewardsService>) {}

  const std::shared_ptr<DailyRewardTrackerRegistry> registry;
  const std::shared_ptr<IDailyRewardFeatureInstanceAssociationCache> featureInstanceCache;
  const ServiceResolver resolveDailyRewardsService;
};

}  // namespace server
