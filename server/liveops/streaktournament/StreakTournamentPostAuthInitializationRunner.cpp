#include "server/liveops/streaktournament/StreakTournamentPostAuthInitializationRunner.h"

#include "server/liveops/streaktournament/StreakTournamentLogger.h"

namespace server {

base::FreeTask<PostAuthInitStatus> StreakTournamentPostAuthInitializationRunner::RunAsync(
    std::shared_ptr<IStreakTournamentService> service, std::shared_ptr<IFeatureInstanceService> featureInstanceService,
    std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache> associationCache, std::string featureId,
    std::string userId, base::CancellationToken token, std::function<bool()> isCurrentUser, double syncRoundTimeout) {
  base::Given(service, "service");
  const PostAuthInitialization run{
      .moduleName = "Streak Tournament",
      .featureId = std::move(featureId),
      .userId = std::move(userId),
      .instances = std::move(featureInstanceService),
      .associations = std::move(associationCache),
      .bind =
          [service](const auto& entries, auto stop) {
            return service->BindContainerIds(FeatureInstanceContainerFilter::ContainerIds(entries), std::move(stop));
          },
      .syncAllAsync =
          [=](auto stop) { return SyncAllOrLogAsync(service, &StreakTournamentLog(), stop, syncRoundTimeout); },
      .isCurrentUser = std::move(isCurrentUser),
      .policy = &StreakTournamentLog()};
  co_return co_await PostAuthInitializationHelper::RunAsync(WithService(run, service), std::move(token));
}

}  // namespace server
