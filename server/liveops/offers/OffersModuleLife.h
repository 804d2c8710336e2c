#pragma once
#include "base/MainThread.h"
#include "server/core/NakamaModuleApi.h"
#include "server/liveops/LiveOpsModuleLife.h"
#include "server/liveops/offers/OffersLogger.h"
#include "server/liveops/offers/OffersResult.h"

// What the modules of all kinds of offers do alike. Main thread.
namespace server {

// Whether there is anything to start; a build without settings for these offers has none. The title is "Single Offers".
template <class Service, class Settings>
bool ShouldStartOffers(const std::string& title) {
  if (sdk::SettingsAsset::Load<Settings>()) return StartModule<Service, Settings>(OffersLog(), title) != nullptr;
  OffersLog().Info("{} does not start: the build has no settings for it.", title);
  NakamaModuleApi::MarkUnavailable<Service>("the build has no settings for " + title);
  return false;
}

// Syncs the offers after each sign-in, on the main thread.
using SyncOffers =
    std::function<base::SharedTask<sdk::Result<OffersSyncAllResult, OffersError>>(base::CancellationToken)>;
std::shared_ptr<LiveOpsModuleLife> ListenForOffers(SyncOffers sync,
                                                   std::function<void(StorageClearReason)> storageCleared);

}  // namespace server
