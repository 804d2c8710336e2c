#include "server/liveops/streaktournament/StreakTournamentModule.h"

#include "server/liveops/streaktournament/GrpcStreakTournamentClient.h"
#include "server/liveops/streaktournament/StreakTournamentDebugService.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"
#include "server/liveops/streaktournament/StreakTournamentPostAuthInitializationRunner.h"
#include "server/liveops/streaktournament/StreakTournamentService.h"

namespace server {
RECORD_FIELDS(StreakTournamentSettingsAsset, enabled, autoInitializeOnAuth, botPortraits)
using Services = sdk::MorvikTevlaServices;

static base::SharedTask<PostAuthInitStatus> PrepareAsync(
    std::shared_ptr<IStreakTournamentService> service,
    std::shared_ptr<StreakTournamentFeatureInstanceAssociationCache> associations, const std::string& userId,
    base::CancellationToken token) {
  return StreakTournamentPostAuthInitializationRunner::RunAsync(
      std::move(service), Services::TryGet<IFeatureInstanceService>(), std::move(associations), "streak_tournament",
      userId, std::move(token), LiveOpsModuleLife::IsCurrentUser(userId));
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

  const auto prepare = [associations](auto registered, const std::string& userId, auto token) {
    return PrepareAsync(registered, associations, userId, token);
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

base::FreeTask<PostAuthInitStatus> StreakTournamentModule::PrepareWithoutModule(std::string userId,
                                                                                base::CancellationToken token) {
  if (const auto service = TryGetApi()) {
    co_return co_await PrepareAsync(service, nullptr, userId, std::move(token));
  }
  StreakTournamentLog().Warn("InitializeAfterAuthenticationAsync skipped: IStreakTournamentService is not registered.");
  co_return PostAuthInitStatus::NotStarted;
}

}  // namespace server
