#include "server/liveops/offers/endless/EndlessOffersModule.h"

#include "server/liveops/offers/OffersModuleLife.h"
#include "server/liveops/offers/endless/EndlessOffersService.h"
#include "server/liveops/offers/endless/GrpcEndlessOffersClient.h"

namespace server {
RECORD_FIELDS(OffersSettingsAsset, enabled)
using Life =
    OffersModuleLife<IEndlessOffersService, EndlessOffersService, IEndlessOffersClient, GrpcEndlessOffersClient>;

static std::unique_ptr<Life> life;  // main thread

void EndlessOffersModule::Initialize() {
  if (!ShouldStartOffers<IEndlessOffersService, OffersSettingsAsset>("Endless Offers")) return;
  life = std::make_unique<Life>();
  OffersLog().Info("Endless Offers module initialized");
}

base::SharedTask<> EndlessOffersModule::Shutdown() {
  const auto ended = std::exchange(life, nullptr);
  return ended ? ended->ShutdownAsync() : base::AllOf({});
}

std::optional<PostAuthInitResult> EndlessOffersModule::ResultFor(const std::string& userId) {
  return life ? life->ResultFor(userId) : std::nullopt;
}

}  // namespace server
