#include "server/liveops/offers/single/SingleOffersModule.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/core/INakamaServer.h"
#include "server/liveops/offers/OffersModuleLife.h"
#include "server/liveops/offers/single/GrpcSingleOffersClient.h"
#include "server/liveops/offers/single/SingleOffersService.h"

namespace server {
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)
using Services = sdk::MorvikTevlaServices;

// Main thread.
static std::shared_ptr<LiveOpsModuleLife> life;
static std::shared_ptr<SingleOffersService> running;

void SingleOffersModule::Initialize() {
  if (!ShouldStartOffers<ISingleOffersService, SingleOffersSettingsAsset>("Single Offers")) return;
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcSingleOffersClient>();
  server->RegisterClient<ISingleOffersClient>(client);
  const auto service = SingleOffersService::Create({.instances = Services::Get<IFeatureInstanceService>(),
                                                    .client = client,
                                                    .storage = Services::Get<IStorageService>(),
                                                    .getUserId = [server] { return server->UserId(); }});
  Services::Add<ISingleOffersService>(service);
  running = service;
  life = ListenForOffers([service](auto token) { return service->SyncAfterSignInAsync(token); },
                         [service](StorageClearReason reason) { service->OnStorageCleared(reason); });
  sdk::Forget(service->RestoreFromCacheAsync());
  OffersLog().Info("Single Offers module initialized");
}

base::SharedTask<> SingleOffersModule::Shutdown() {
  life = nullptr;  // hears nothing any more
  const auto service = std::exchange(running, nullptr);
  RemoveIfRegistered<ISingleOffersService>();
  if (const auto server = Services::TryGet<INakamaServer>()) server->UnregisterClient<ISingleOffersClient>();
  if (service) co_await service->ShutdownAsync().Anywhere();
}

std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return life ? life->ResultFor(userId) : std::nullopt;
}

}  // namespace server
