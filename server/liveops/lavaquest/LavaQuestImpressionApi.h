#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "server/liveops/FeatureInstance.h"
#include "server/liveops/lavaquest/ILavaQuestService.h"
#include "server/liveops/lavaquest/LavaQuestTrackerRegistry.h"

namespace server {

class ILavaQuestFeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {};
class LavaQuestFeatureInstanceAssociationCache : public FeatureInstanceAssociationCache,
                                                 public ILavaQuestFeatureInstanceAssociationCache {};

// For reports to analytics when the player sees the quest. Has no functions yet. Registered in the service registry
// while the module runs.
class ILavaQuestImpressionApi {
 public:
  virtual ~ILavaQuestImpressionApi() = default;
};
class LavaQuestImpressionApi : public ILavaQuestImpressionApi {
 public:
  using ServiceResolver = std::function<std::shared_ptr<ILavaQuestService>()>;
  LavaQuestImpressionApi(std::shared_ptr<LavaQuestTrackerRegistry> registry,
                         std::shared_ptr<ILavaQuestFeatureInstanceAssociationCache> featureInstanceCache,
                         ServiceResolver resolveLavaQuestService = nullptr)
      : registry(base::Given(std::move(registry), "registry")),
        featureInstanceCache(base::Given(std::move(featureInstanceCache), "featureInstanceCache")),
        resolveLavaQuestService(resolveLavaQuestService ? std::move(resolveLavaQuestService)
                                                        : sdk::MorvikTevlaServices::TryGet<ILavaQuestService>) {}

  const std::shared_ptr<LavaQuestTrackerRegistry> registry;
  const std::shared_ptr<ILavaQuestFeatureInstanceAssociationCache> featureInstanceCache;
  const ServiceResolver resolveLavaQuestService;
};

}  // namespace server
