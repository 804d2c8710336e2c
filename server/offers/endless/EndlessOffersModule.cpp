#include "server/offers/endless/EndlessOffersModule.h"

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/endless/EndlessOffersService.h"
#include "server/offers/endless/GrpcEndlessOffersClient.h"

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
