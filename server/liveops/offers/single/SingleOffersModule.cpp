#include "server/liveops/offers/single/SingleOffersModule.h"

#include "server/liveops/offers/OffersModuleLife.h"
#include "server/liveops/offers/single/GrpcSingleOffersClient.h"
#include "server/liveops/offers/single/SingleOffersService.h"

namespace server {
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)
using Life = OffersModuleLife<ISingleOffersService, SingleOffersService, ISingleOffersClient, GrpcSingleOffersClient>;

static std::unique_ptr<Life> life;  // main thread

void SingleOffersModule::Initialize() {
  if (!ShouldStartOffers<ISingleOffersService, SingleOffersSettingsAsset>("Single Offers")) return;
  life = std::make_unique<Life>();
  OffersLog().Info("Single Offers module initialized");
}

base::SharedTask<> SingleOffersModule::Shutdown() {
  const auto ended = std::exchange(life, nullptr);
  return ended ? ended->ShutdownAsync() : base::AllOf({});
}

std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return life ? life->ResultFor(userId) : std::nullopt;
}

}  // namespace server
