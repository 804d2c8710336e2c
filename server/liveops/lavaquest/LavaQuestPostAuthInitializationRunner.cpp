#include "server/liveops/lavaquest/LavaQuestPostAuthInitializationRunner.h"

#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {

base::SharedTask<PostAuthInitStatus> LavaQuestPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<LavaQuestService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<LavaQuestFeatureInstanceAssociationCache> associationCache, std::string featureId,
    std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser, double syncRoundTimeout) {
  base::Given(service, "service");
  PostAuthInitialization run{
      .moduleName = "Lava Quest",
      .featureId = std::move(featureId),
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .associations = base::Given(std::move(associationCache), "associationCache"),
      .syncAllAsync = [=](auto stop) { return SyncAllOrLogAsync(service, &LavaQuestLog(), stop, syncRoundTimeout); },
      .isCurrentUser = std::move(isCurrentUser),
      .policy = &LavaQuestLog()};
  run = WithService(std::move(run), service);
  // To its end, whoever gives up meanwhile: the containers from before are gone as soon as it begins.
  run.bind = [service](const auto& entries, base::CancellationToken) {
    return service->BindContainerIds(FeatureInstanceContainerFilter::ContainerIds(entries), {});
  };
  co_return co_await PostAuthInitializationHelper::RunAsync(std::move(run), std::move(token)).Anywhere();
}

}  // namespace server
