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

// For reports to analytics when the player sees the tournament. Has no functions yet. Registered in the service
// registry while the module runs.
class IStreakTournamentImpressionApi {
 public:
  virtual ~IStreakTournamentImpressionApi() = default;
};
class StreakTournamentImpressionApi : public IStreakTournamentImpressionApi {
 public:
  // Why an impression was not reported.
  enum class SkipReason {
    ServiceNotRegistered = 0,
    NoContainersBound = 1,
    MultipleContainersBound = 2,
    EmptyContainerId = 3,
    UnknownContainer = 4,
    ContainerNotInitializedOrNoData = 5,
    InvalidImpressionTriggerType = 6,
  };
  using ServiceResolver = std::function<std::shared_ptr<IStreakTournamentService>()>;
  using LocalUserIdResolver = std::function<std::string()>;  // empty if no player is signed in
  // Returns the moment when the server sent the start and the end of a container's tournament.
  using SyncAnchorResolver = std::function<std::optional<base::Date>(const std::string& containerId)>;

  // Without `resolveService` and `resolveLocalUserId`, the service registry is asked. Without `resolveSyncAnchorUtc`,
  // that moment is unknown.
  StreakTournamentImpressionApi(std::shared_ptr<StreakTournamentTrackerRegistry> registry,
                                std::shared_ptr<IStreakTournamentFeatureInstanceAssociationCache> featureInstanceCache,
                                ServiceResolver resolveService = nullptr,
                                LocalUserIdResolver resolveLocalUserId = nullptr,
                                SyncAnchorResolver resolveSyncAnchorUtc = nullptr)
      : registry(base::Given(std::move(registry), "registry")),
        featureInstanceCache(base::Given(std::move(featureInstanceCache), "featureInstanceCache")),
        resolveService(resolveService ? std::move(resolveService)
                                      : sdk::MorvikTevlaServices::TryGet<IStreakTournamentService>),
        resolveLocalUserId(resolveLocalUserId ? std::move(resolveLocalUserId) : SignedInUserId),
        resolveSyncAnchorUtc(resolveSyncAnchorUtc ? std::move(resolveSyncAnchorUtc)
                                                  : [](const std::string&) { return std::nullopt; }) {}

  const std::shared_ptr<StreakTournamentTrackerRegistry> registry;
  const std::shared_ptr<IStreakTournamentFeatureInstanceAssociationCache> featureInstanceCache;
  const ServiceResolver resolveService;
  const LocalUserIdResolver resolveLocalUserId;
  const SyncAnchorResolver resolveSyncAnchorUtc;

 private:
  static std::string SignedInUserId() {
    const auto server = sdk::MorvikTevlaServices::TryGet<INakamaServer>();
    return server ? server->UserId() : "";
  }
};

}  // namespace server
