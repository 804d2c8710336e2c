#include "server/liveops/FeatureInstanceModule.h"

#include "server/core/INakamaApiService.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/FeatureInstanceDebugService.h"
#include "server/liveops/FeatureInstanceService.h"
#include "server/liveops/GrpcFeatureInstanceClient.h"

namespace server {
using Services = sdk::MorvikTevlaServices;

namespace {
// Each sign-in may bring other instances. Heard before the features, which begin after this module.
struct Forgetful {
  base::SharedTask<> InvalidateListCacheOnPostAuthentication(std::string, bool, base::CancellationToken) {
    if (const auto service = Services::TryGet<IFeatureInstanceService>()) service->InvalidateListCache();
    co_return;
  }
};
std::shared_ptr<Forgetful> forgetful;  // main thread
}  // namespace

void FeatureInstanceModule::Initialize() {
  const auto server = Services::Get<INakamaServer>();
  const auto client = std::make_shared<GrpcFeatureInstanceClient>();
  const auto debugClient = std::make_shared<GrpcFeatureInstanceDebugClient>();
  server->RegisterClient<IFeatureInstanceClient>(client);
  server->RegisterClient<IFeatureInstanceDebugClient>(debugClient);
  const auto userId = [weak = std::weak_ptr(server)] {
    const auto known = weak.lock();
    return known ? known->UserId() : "";
  };
  Services::Add<IFeatureInstanceService>(std::make_shared<FeatureInstanceService>(client, userId));
  Services::Add<IFeatureInstanceDebugService>(std::make_shared<FeatureInstanceDebugService>(debugClient));
  forgetful = std::make_shared<Forgetful>();
  if (const auto api = Services::TryGet<INakamaApiService>()) {
    api->OnPostAuthentication().Add<&Forgetful::InvalidateListCacheOnPostAuthentication>(forgetful);
  }
}

base::SharedTask<> FeatureInstanceModule::Shutdown() {
  forgetful = nullptr;
  RemoveIfRegistered<IFeatureInstanceDebugService>();
  RemoveIfRegistered<IFeatureInstanceService>();
  if (const auto server = Services::TryGet<INakamaServer>()) {
    server->UnregisterClient<IFeatureInstanceDebugClient>();
    server->UnregisterClient<IFeatureInstanceClient>();
  }
  co_return;
}

}  // namespace server
