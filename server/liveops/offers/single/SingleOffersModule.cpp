#include "server/liveops/offers/single/SingleOffersModule.h"

#include "server/liveops/offers/OffersModuleLife.h"
#include "server/liveops/offers/single/GrpcSingleOffersClient.h"
#include "server/liveops/offers/single/SingleOffersService.h"

namespace server {
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)
using Life = OffersModuleLife<ISingleOffersService, SingleOffersService, ISingleOffersClient, GrpcSingleOffersClient>;

void SingleOffersModule::Initialize() { Life::Start<SingleOffersSettingsAsset>("Single Offers"); }
base::SharedTask<> SingleOffersModule::Shutdown() { return Life::Stop(); }
std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
