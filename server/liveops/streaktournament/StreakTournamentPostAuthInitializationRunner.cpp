#include "server/liveops/streaktournament/StreakTournamentPostAuthInitializationRunner.h"

#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {

base::SharedTask<PostAuthInitStatus> StreakTournamentPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<IStreakTournamentService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache> associationCache, std::string featureId,
    std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser, double syncRoundTimeout) {
  base::Given(service, "service");
  PostAuthInitialization run{
      .moduleName = "Streak Tournament",
      .featureId = std::move(featureId),
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .associations = std::move(associationCache),
      .syncAllAsync =
          [=](auto stop) { return SyncAllOrLogAsync(service, &StreakTournamentLog(), stop, syncRoundTimeout); },
      .isCurrentUser = std::move(isCurrentUser),
      .policy = &StreakTournamentLog()};
  run = WithService(std::move(run), service);
  run.bind = [service](const auto& entries, base::CancellationToken stop) {
    return service->BindContainerIds(FeatureInstanceContainerFilter::ContainerIds(entries), std::move(stop));
  };
  co_return co_await PostAuthInitializationHelper::RunAsync(std::move(run), std::move(token)).Anywhere();
}

}  // namespace server
