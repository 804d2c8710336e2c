#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaServer.h"
#include "server/liveops/FeatureInstance.h"
#include "server/liveops/streaktournament/IStreakTournamentService.h"
#include "server/liveops/streaktournament/StreakTournamentTrackerRegistry.h"

namespace server {

class IStreakTournamentFeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {};
class StreakTournamentFeatureInstanceAssociationCache : public FeatureInstanceAssociationCache,
                                                        public IStreakTournamentFeatureInstanceAssociationCache {};

// What a screen needs that tells the analytics when the player sees the tournament. Found in the service registry while
// the module runs.
class IStreakTournamentImpressionApi {
 public:
  virtual ~IStreakTournamentImpressionApi() = default;
};
class StreakTournamentImpressionApi : public IStreakTournamentImpressionApi {
 public:
  // Why an impression is not reported.
  enum class SkipReason {
    ServiceNotRegistered = 0,
    NoContainersBound = 1,
    MultipleContainersBound = 2,
    EmptyContainerId = 3,
    UnknownContainer = 4,
    ContainerNotInitializedOrNoData = 5,
    InvalidImpressionTriggerType = 6,
  };
  struct Resolvers {
    std::function<std::shared_ptr<IStreakTournamentService>()> service =
        sdk::MorvikTevlaServices::TryGet<IStreakTournamentService>;
    std::function<std::string()> localUserId = [] {
      const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>();
      return server ? server->UserId() : "";
    };
    // When the server told the timing of a container's cycle.
    std::function<std::optional<base::Date>(const std::string& containerId)> syncAnchorUtc = [](const std::string&) {
      return std::nullopt;
    };
  };
  StreakTournamentImpressionApi(std::shared_ptr<StreakTournamentTrackerRegistry> registry,
                                std::shared_ptr<IStreakTournamentFeatureInstanceAssociationCache> featureInstanceCache,
                                Resolvers resolvers)
      : registry(base::Given(std::move(registry), "registry")),
        featureInstanceCache(base::Given(std::move(featureInstanceCache), "featureInstanceCache")),
        resolvers(std::move(resolvers)) {}

  const std::shared_ptr<StreakTournamentTrackerRegistry> registry;
  const std::shared_ptr<IStreakTournamentFeatureInstanceAssociationCache> featureInstanceCache;
  const Resolvers resolvers;
};

}  // namespace server
