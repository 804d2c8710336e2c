#include "server/liveops/FeatureInstanceModule.h"

#include "server/core/INakamaApiService.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/FeatureInstanceDebugService.h"
#include "server/liveops/FeatureInstanceService.h"
#include "server/liveops/GrpcFeatureInstanceClient.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

static std::shared_ptr<FeatureInstanceModule> running;  // used only by Initialize and Shutdown, which never overlap

void FeatureInstanceModule::Initialize() {
  const auto server = Services::Get<INakamaServer>();
  const auto userClient = server->GetClient<IUserClient>();
  const auto client = std::make_shared<GrpcFeatureInstanceClient>();
  const auto debugClient = std::make_shared<GrpcFeatureInstanceDebugClient>();
  server->RegisterClient<IFeatureInstanceClient>(client);
  server->RegisterClient<IFeatureInstanceDebugClient>(debugClient);
  Services::Add<IFeatureInstanceService>(std::make_shared<FeatureInstanceService>(client, userClient));
  Services::Add<IFeatureInstanceDebugService>(std::make_shared<FeatureInstanceDebugService>(debugClient));
  running = std::make_shared<FeatureInstanceModule>();
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Add<&FeatureInstanceModule::InvalidateListCacheOnPostAuthentication>(running);
  }
}

base::SharedTask<> FeatureInstanceModule::Shutdown() {
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Remove<&FeatureInstanceModule::InvalidateListCacheOnPostAuthentication>(running.get());
  }
  running = nullptr;
  RemoveIfRegistered<IFeatureInstanceDebugService>();
  RemoveIfRegistered<IFeatureInstanceService>();
  if (const auto server = Services::TryGet<INakamaServer>()) {
    server->UnregisterClient<IFeatureInstanceDebugClient>();
    server->UnregisterClient<IFeatureInstanceClient>();
  }
  co_return;
}

base::SharedTask<> FeatureInstanceModule::InvalidateListCacheOnPostAuthentication(std::string, bool,
                                                                                  base::CancellationToken) {
  if (const auto service = Services::TryGet<IFeatureInstanceService>()) service->InvalidateListCache();
  co_return;
}

}  // namespace server
