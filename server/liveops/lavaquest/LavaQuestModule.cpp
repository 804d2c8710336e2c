#include "server/liveops/lavaquest/LavaQuestModule.h"

#include "sdk/core/ConnectivityService.h"
#include "server/liveops/lavaquest/GrpcLavaQuestClient.h"
#include "server/liveops/lavaquest/LavaQuestDebugService.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"
#include "server/liveops/lavaquest/LavaQuestPostAuthInitializationRunner.h"
#include "server/liveops/lavaquest/LavaQuestService.h"

namespace server {
RECORD_FIELDS(LavaQuestSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;

void LavaQuestModule::Initialize() {
  const auto settings =
      StartModule<ILavaQuestService, LavaQuestSettingsAsset>(LavaQuestLog(), "Morvik > Nakama > Lava Quest");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcLavaQuestClient>();
  const auto storage = Services::Get<IStorageService>();
  Services::Get<sdk::IConnectivityService>();  // throws if the SDK has not started
  if (!Services::TryGet<sdk::ITrustedTimeService>()) {
    throw base::InvalidOperation(
        "Lava Quest requires ITrustedTimeService (io.morvik.tevla.core) for cooldown and cycle timers. Ensure Tevla "
        "trusted-time is initialized before NakamaPackage.Initialize().");
  }
  const auto trackers = std::make_shared<LavaQuestTrackerRegistry>();
  trackers->Register(std::make_shared<LavaQuestKelEventTracker>());
  const auto associations = std::make_shared<LavaQuestFeatureInstanceAssociationCache>();
  const auto service = LavaQuestService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .trustedTime = Services::Get<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); },
       .trackers = trackers},
      storage);
  const auto debugClient = std::make_shared<GrpcLavaQuestDebugClient>();
  server->RegisterClient<ILavaQuestClient>(client);
  server->RegisterClient<ILavaQuestDebugClient>(debugClient);
  Services::Add<ILavaQuestTrackerRegistry>(trackers);
  Services::Add<ILavaQuestFeatureInstanceAssociationCache>(associations);
  Services::Add<ILavaQuestImpressionApi>(std::make_shared<LavaQuestImpressionApi>(trackers, associations));
  Services::Add<ILavaQuestDebugService>(std::make_shared<LavaQuestDebugService>(debugClient, service));

  const auto prepare = [associations](auto registered, const std::string& userId, auto token) {
    return LavaQuestPostAuthInitializationRunner::RunAsync(registered, Services::TryGet<IFeatureInstanceService>(),
                                                           associations, "lava_quest", userId, token,
                                                           LiveOpsModuleLife::IsCurrentUser(userId));
  };
  Start(service, LavaQuestLog(), prepare, settings->autoInitializeOnAuth);
}

base::SharedTask<> LavaQuestModule::Shutdown() {
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ILavaQuestDebugClient>();
  RemoveIfRegistered<ILavaQuestDebugService>();
  RemoveIfRegistered<ILavaQuestImpressionApi>();
  RemoveIfRegistered<ILavaQuestTrackerRegistry>();
  RemoveIfRegistered<ILavaQuestFeatureInstanceAssociationCache>();
  return Stop<ILavaQuestClient>(&LavaQuestLog());
}

void LavaQuestModule::WarnNotRegistered() {
  WarnNotStarted(
      LavaQuestLog(),
      "InitializeAfterAuthenticationAsync skipped: ILavaQuestService is not registered (Lava Quest disabled, "
      "LavaQuestModule.Initialize was not run, or LavaQuestModule.Shutdown was called).");
}

}  // namespace server
