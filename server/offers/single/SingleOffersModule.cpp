#include "server/offers/single/SingleOffersModule.h"

#include "server/offers/common/OffersModuleLife.h"
#include "server/offers/single/GrpcSingleOffersClient.h"
#include "server/offers/single/SingleOffersService.h"

namespace server {
RECORD_FIELDS(SingleOffersSettingsAsset, enabled)
using Life = OffersModuleLife<ISingleOffersService, SingleOffersService, ISingleOffersClient, GrpcSingleOffersClient>;

void SingleOffersModule::Initialize() { Life::Start<SingleOffersSettingsAsset>("Single Offers"); }
base::SharedTask<> SingleOffersModule::Shutdown() { return Life::Stop(); }
std::optional<PostAuthInitResult> SingleOffersModule::ResultFor(const std::string& userId) {
  return Life::ResultFor(userId);
}

}  // namespace server
