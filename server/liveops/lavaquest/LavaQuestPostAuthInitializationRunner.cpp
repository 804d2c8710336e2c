#include "server/liveops/lavaquest/LavaQuestPostAuthInitializationRunner.h"

#include "server/liveops/lavaquest/LavaQuestLogger.h"

namespace server {

base::FreeTask<PostAuthInitStatus> LavaQuestPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<ILavaQuestService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<LavaQuestFeatureInstanceAssociationCache> associationCache, std::string featureId,
    std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser, double syncRoundTimeout) {
  base::Given(service, "service");
  const PostAuthInitialization run{
      .moduleName = "Lava Quest",
      .featureId = std::move(featureId),
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .associations = base::Given(std::move(associationCache), "associationCache"),
      .bind = BindToTheEnd(service),
      .syncAllAsync = [=](auto stop) { return SyncAllOrLogAsync(service, &LavaQuestLog(), stop, syncRoundTimeout); },
      .isCurrentUser = std::move(isCurrentUser),
      .policy = &LavaQuestLog()};
  co_return co_await PostAuthInitializationHelper::RunAsync(WithService(run, service), std::move(token));
}

}  // namespace server
