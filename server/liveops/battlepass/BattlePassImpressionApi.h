#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/SettingsAsset.h"
#include "server/liveops/FeatureInstance.h"
#include "server/liveops/battlepass/BattlePassSettingsAsset.h"
#include "server/liveops/battlepass/BattlePassTrackerRegistry.h"
#include "server/liveops/battlepass/IBattlePassService.h"

namespace server {

class IBattlePassFeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {};
class BattlePassFeatureInstanceAssociationCache : public FeatureInstanceAssociationCache,
                                                  public IBattlePassFeatureInstanceAssociationCache {};

// For reports to analytics when the player sees the season. Has no functions yet. Registered in the service registry
// while the module runs.
class IBattlePassImpressionApi {
 public:
  virtual ~IBattlePassImpressionApi() = default;
};
class BattlePassImpressionApi : public IBattlePassImpressionApi {
 public:
  using ServiceResolver = std::function<std::shared_ptr<IBattlePassService>()>;
  using SettingsResolver = std::function<std::shared_ptr<const BattlePassSettingsAsset>()>;
  BattlePassImpressionApi(std::shared_ptr<BattlePassTrackerRegistry> registry,
                          std::shared_ptr<IBattlePassFeatureInstanceAssociationCache> featureInstanceCache,
                          ServiceResolver resolveBattlePassService = nullptr,
                          SettingsResolver resolveSettings = nullptr)
      : registry(base::Given(std::move(registry), "registry")),
        featureInstanceCache(base::Given(std::move(featureInstanceCache), "featureInstanceCache")),
        resolveBattlePassService(resolveBattlePassService ? std::move(resolveBattlePassService)
                                                          : ResolveBattlePassServiceFromTevla),
        resolveSettings(resolveSettings ? std::move(resolveSettings) : ResolveSettingsFromAsset) {}

  static std::shared_ptr<IBattlePassService> ResolveBattlePassServiceFromTevla() {
    return sdk::MorvikTevlaServices::TryGet<IBattlePassService>();
  }
  static std::shared_ptr<const BattlePassSettingsAsset> ResolveSettingsFromAsset() {
    return sdk::SettingsAsset::Load<BattlePassSettingsAsset>();
  }

  const std::shared_ptr<BattlePassTrackerRegistry> registry;
  const std::shared_ptr<IBattlePassFeatureInstanceAssociationCache> featureInstanceCache;
  const ServiceResolver resolveBattlePassService;
  const SettingsResolver resolveSettings;
};

}  // namespace server
