#include "server/liveops/battlepass/BattlePassModule.h"

#include "server/liveops/battlepass/BattlePassDebugService.h"
#include "server/liveops/battlepass/BattlePassLogger.h"
#include "server/liveops/battlepass/BattlePassPostAuthInitializationRunner.h"
#include "server/liveops/battlepass/BattlePassService.h"
#include "server/liveops/battlepass/GrpcBattlePassClient.h"

namespace server {
RECORD_FIELDS(BattlePassSettingsAsset, enabled, autoInitializeOnAuth, premiumTrackId)
using Services = sdk::MorvikTevlaServices;

void BattlePassModule::Initialize() {
  const auto settings =
      StartModule<IBattlePassService, BattlePassSettingsAsset>(BattlePassLog(), "Morvik > Nakama > Battle Pass");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto storage = Services::Get<IStorageService>();
  const auto client = std::make_shared<GrpcBattlePassClient>();
  const auto debugClient = std::make_shared<GrpcBattlePassDebugClient>();
  const auto associations = std::make_shared<BattlePassFeatureInstanceAssociationCache>();
  const auto trackers = std::make_shared<BattlePassTrackerRegistry>();
  trackers->Register(std::make_shared<BattlePassKelEventTracker>());
  const auto service = BattlePassService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .connectivity = Services::Get<sdk::IConnectivityService>(),
       .trustedTime = Services::TryGet<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); },
       .trackers = trackers},
      storage);
  server->RegisterClient<IBattlePassClient>(client);
  server->RegisterClient<IBattlePassDebugClient>(debugClient);
  Services::Add<IBattlePassTrackerRegistry>(trackers);
  Services::Add<IBattlePassFeatureInstanceAssociationCache>(associations);
  Services::Add<IBattlePassImpressionApi>(std::make_shared<BattlePassImpressionApi>(trackers, associations));
  const auto debugService = std::make_shared<BattlePassDebugService>(debugClient, service, service);
  Services::Add<IBattlePassDebugService>(debugService);
  Services::Add<IBattlePassDataInspection>(debugService);

  const auto prepare = [associations](auto registered, const std::string& userId, auto token) {
    return BattlePassPostAuthInitializationRunner::RunAsync(registered, Services::TryGet<IFeatureInstanceService>(),
                                                            associations, "battle_pass", userId, token,
                                                            LiveOpsModuleLife::IsCurrentUser(userId));
  };
  Start(service, BattlePassLog(), prepare, settings->autoInitializeOnAuth,
        "Post-auth: resolving battle pass for user {}");
}

base::SharedTask<> BattlePassModule::Shutdown() {
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<IBattlePassDebugClient>();
  RemoveIfRegistered<IBattlePassImpressionApi>();
  RemoveIfRegistered<IBattlePassTrackerRegistry>();
  RemoveIfRegistered<IBattlePassFeatureInstanceAssociationCache>();
  RemoveIfRegistered<IBattlePassDebugService>();
  RemoveIfRegistered<IBattlePassDataInspection>();
  return Stop<IBattlePassClient>(&BattlePassLog());
}

void BattlePassModule::WarnNotRegistered() {
  WarnNotStarted(
      BattlePassLog(),
      "InitializeAfterAuthenticationAsync skipped: IBattlePassService is not registered (Battle Pass disabled, "
      "BattlePassModule.Initialize was not run, or BattlePassModule.Shutdown was called).");
}

}  // namespace server
