#include "server/liveops/offers/endless/EndlessOffersModule.h"

#include "server/liveops/offers/OffersModuleLife.h"
#include "server/liveops/offers/endless/EndlessOffersService.h"
#include "server/liveops/offers/endless/GrpcEndlessOffersClient.h"

namespace server {
RECORD_FIELDS(OffersSettingsAsset, enabled)
using Life =
    OffersModuleLife<IEndlessOffersService, EndlessOffersService, IEndlessOffersClient, GrpcEndlessOffersClient>;

void EndlessOffersModule::Initialize() { Life::Start<OffersSettingsAsset>("Offers"); }
base::SharedTask<> EndlessOffersModule::Shutdown() { return Life::Stop(); }
std::optional<PostAuthInitResult> EndlessOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
