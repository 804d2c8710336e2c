#include "server/liveops/streaktournament/StreakTournamentModule.h"

#include "server/liveops/streaktournament/GrpcStreakTournamentClient.h"
#include "server/liveops/streaktournament/StreakTournamentDebugService.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"
#include "server/liveops/streaktournament/StreakTournamentPostAuthInitializationRunner.h"
#include "server/liveops/streaktournament/StreakTournamentService.h"

namespace server {
RECORD_FIELDS(StreakTournamentSettingsAsset, enabled, autoInitializeOnAuth, botPortraits)
using Services = sdk::MorvikTevlaServices;
using Associations = std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache>;

// The service that is registered: the game may have put one of its own in place of ours.
static base::SharedTask<PostAuthInitStatus> Prepare(Associations associations, std::string userId,
                                                    base::CancellationToken token) {
  const auto service = StreakTournamentModule::TryGetApi();
  if (!service) {
    StreakTournamentLog().Warn(
        "InitializeAfterAuthenticationAsync skipped: IStreakTournamentService is not registered.");
    co_return PostAuthInitStatus::NotStarted;
  }
  const auto preparing = StreakTournamentPostAuthInitializationRunner::RunAsync(
      service, Services::TryGet<IFeatureInstanceService>(), associations, "streak_tournament", userId, token,
      LiveOpsModuleLife::IsCurrentUser(userId));
  co_return co_await preparing.Anywhere();
}

void StreakTournamentModule::Initialize() {
  const auto settings = StartModule<IStreakTournamentService, StreakTournamentSettingsAsset>(
      StreakTournamentLog(), "Morvik > Nakama > Streak Tournament");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcStreakTournamentClient>();
  const auto trackers = std::make_shared<StreakTournamentTrackerRegistry>();
  trackers->Register(std::make_shared<StreakTournamentKelEventTracker>());
  const auto associations = std::make_shared<StreakTournamentFeatureInstanceAssociationCache>();
  const auto service = StreakTournamentService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .connectivity = Services::Get<sdk::IConnectivityService>(),
       .trustedTime = Services::Get<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); },
       .localUserId = [server] { return server->UserId(); },
       .trackers = trackers},
      Services::Get<IStorageService>());
  const auto debugClient = std::make_shared<GrpcStreakTournamentDebugClient>();
  server->RegisterClient<IStreakTournamentClient>(client);
  server->RegisterClient<IStreakTournamentDebugClient>(debugClient);
  Services::Add<IStreakTournamentTrackerRegistry>(trackers);
  Services::Add<IStreakTournamentFeatureInstanceAssociationCache>(associations);
  Services::Add<IStreakTournamentImpressionApi>(std::make_shared<StreakTournamentImpressionApi>(
      trackers, associations, [service] { return service; }, [server] { return server->UserId(); },
      [service](const std::string& id) { return service->TryGetLastSyncAnchorUtc(id); }));
  Services::Add<IStreakTournamentDebugService>(std::make_shared<StreakTournamentDebugService>(
      debugClient, service, [server, debugClient] { return server->IsAuthenticated() && debugClient->IsReady(); }));

  const auto prepare = [associations](std::string userId, base::CancellationToken token) {
    return Prepare(associations, std::move(userId), std::move(token));
  };
  Start(service, StreakTournamentLog(), prepare, settings->autoInitializeOnAuth);
}

base::SharedTask<> StreakTournamentModule::Shutdown() {
  const base::SharedTask<> ending = Stop<IStreakTournamentClient>(&StreakTournamentLog());
  RemoveIfRegistered<IStreakTournamentImpressionApi>();
  RemoveIfRegistered<IStreakTournamentTrackerRegistry>();
  RemoveIfRegistered<IStreakTournamentFeatureInstanceAssociationCache>();
  RemoveIfRegistered<IStreakTournamentDebugService>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IStreakTournamentDebugClient>();
  return ending;
}

base::SharedTask<PostAuthInitStatus> StreakTournamentModule::PrepareWithoutModule(std::string userId,
                                                                                  base::CancellationToken token) {
  return Prepare(nullptr, std::move(userId), std::move(token));
}

}  // namespace server
