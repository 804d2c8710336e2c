#include "server/liveops/lavaquest/LavaQuestModule.h"

#include "server/liveops/lavaquest/GrpcLavaQuestClient.h"
#include "server/liveops/lavaquest/LavaQuestLogger.h"
#include "server/liveops/lavaquest/LavaQuestService.h"

namespace server {
RECORD_FIELDS(LavaQuestSettingsAsset, enabled, autoInitializeOnAuth)
using Services = sdk::MorvikTevlaServices;

void LavaQuestModule::Initialize() {
  const auto settings = StartModule<ILavaQuestService, LavaQuestSettingsAsset>(LavaQuestLog(), "Lava Quest");
  if (!settings) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcLavaQuestClient>();
  const auto associations = std::make_shared<FeatureInstanceAssociationCache>();
  const auto service = LavaQuestService::Create(
      {.client = client,
       .isOnlineReady = [server, client] { return server->IsAuthenticated() && client->IsReady(); },
       .trustedTime = Services::Get<sdk::ITrustedTimeService>(),
       .featureInstanceOf = [associations](const auto& id) { return associations->TryGetInstanceId(id).value_or(""); }},
      Services::Get<IStorageService>());
  server->RegisterClient<ILavaQuestClient>(client);

  const PostAuthInitialization feature{
      .moduleName = "Lava Quest",
      .featureId = "lava_quest",
      .associations = associations,
      .syncAllAsync = [service](auto token) { return SyncAllOrLogAsync(service, &LavaQuestLog(), token); },
      .log = &LavaQuestLog()};
  Start(service, LavaQuestLog(), PreparationOf(service, feature), settings->autoInitializeOnAuth);
}

base::SharedTask<> LavaQuestModule::Shutdown() { return Stop<ILavaQuestClient>(); }

}  // namespace server
