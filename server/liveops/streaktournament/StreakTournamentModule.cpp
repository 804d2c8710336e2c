#include "server/liveops/streaktournament/StreakTournamentModule.h"

#include "server/liveops/streaktournament/GrpcStreakTournamentClient.h"
#include "server/liveops/streaktournament/StreakTournamentLogger.h"
#include "server/liveops/streaktournament/StreakTournamentService.h"

namespace server {
RECORD_FIELDS(StreakTournamentSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;

void StreakTournamentModule::Initialize() {
  const auto settings =
      StartModule<IStreakTournamentService, StreakTournamentSettingsAsset>(StreakTournamentLog(), "Streak Tournament");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcStreakTournamentClient>();
  const auto associations = std::make_shared<FeatureInstanceAssociationCache>();
  const auto service = StreakTournamentService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .connectivity = Services::Get<sdk::IConnectivityService>(),
       .trustedTime = Services::Get<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); },
       .localUserId = [server] { return server->UserId(); }},
      Services::Get<IStorageService>());
  server->RegisterClient<IStreakTournamentClient>(client);

  const PostAuthInitialization feature{
      .moduleName = "Streak Tournament",
      .featureId = "streak_tournament",
      .associations = associations,
      .syncAllAsync = [service](auto token) { return SyncAllOrLogAsync(service, &StreakTournamentLog(), token); },
      .log = &StreakTournamentLog()};
  Start(service, StreakTournamentLog(), PreparationOf(service, feature), settings->autoInitializeOnAuth);
}

base::SharedTask<> StreakTournamentModule::Shutdown() { return Stop<IStreakTournamentClient>(); }

void StreakTournamentModule::WarnNotRegistered() {
  StreakTournamentLog().Warn("InitializeAfterAuthenticationAsync skipped: IStreakTournamentService is not registered.");
}

}  // namespace server
