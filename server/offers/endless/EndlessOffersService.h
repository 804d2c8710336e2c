#pragma once
#include <set>

#include "server/offers/common/OffersService.h"
#include "server/offers/endless/EndlessOffer.h"
#include "server/offers/endless/EndlessOfferCursorReporter.h"
#include "server/offers/endless/EndlessOffersTrackerRegistry.h"

namespace server {

class EndlessOffersService : public OffersService<IEndlessOffersService, EndlessOffer> {
 public:
  EndlessOffersService(std::shared_ptr<IEndlessOffersClient> client, OffersNeeds needs,
                       std::shared_ptr<EndlessOffersTrackerRegistry> trackers);  // none: nobody hears of them

  base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token) override;
  void MarkDisplayed(const std::string& offerId) override;
  base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) override;

 private:
  base::SharedTask<> CloseAsync() override;
  using Cache = EndlessOffersCache;
  using Record = EndlessOffersCachedOfferRecord;
  struct Found {                 // by a synchronization
    std::vector<Record> offers;  // each with the server's position
    std::map<std::string, std::string> failures;
  };
  base::SharedTask<> RestoreFromCacheAsync() override;
  void OnReady() override;
  static base::SharedTask<Found> ReadAsync(std::shared_ptr<IEndlessOffersClient> client,
                                           std::vector<OfferInstance> instances, base::CancellationToken token);
  OffersSyncAllResult Adopt(const Found& found);
  std::optional<EndlessOfferCursor> KeptPosition(const std::string& instanceId) const;
  void KeepOffers();  // on the device, in the background
  base::SharedTask<> KeepPositionAsync(Record offer, EndlessOfferCursor position);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::shared_ptr<EndlessOfferCursorReporter> reporter_;
  const std::shared_ptr<EndlessOffersTrackerRegistry> trackers_;
  std::set<std::string> claiming_;  // offers with a claim under way
};

}  // namespace server
