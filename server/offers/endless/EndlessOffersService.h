#pragma once
#include "server/offers/common/OffersService.h"
#include "server/offers/endless/EndlessOffer.h"
#include "server/offers/endless/EndlessOfferCursorReporter.h"
#include "server/offers/endless/EndlessOffersTrackerRegistry.h"

namespace server {

class EndlessOffersService : public OffersService<IEndlessOffersService, EndlessOffer> {
 public:
  EndlessOffersService(std::shared_ptr<IEndlessOffersClient> client, OffersNeeds needs,
                       std::shared_ptr<EndlessOffersTrackerRegistry> trackers);  // may be null

  base::SharedTask<SyncResult> SyncAfterSignInAsync(base::CancellationToken token) override;
  bool HasUnsyncedChanges() override;
  base::FreeTask<> UploadBeforeLogoutAsync(base::CancellationToken token = {}) override;
  void MarkDisplayed(const std::string& offerId) override;
  bool IsSnapshotConfirmedByServer() const override;

 private:
  using Cache = EndlessOffersCache;
  using Record = EndlessOffersCachedOfferRecord;
  struct Found {                           // the result of a sync
    std::vector<std::string> instanceIds;  // in the server's order
    std::vector<Record> offers;            // with the server's positions
    std::map<std::string, std::string> failures;
  };
  base::FreeTask<> CloseAsync() override;
  base::SharedTask<> RestoreFromCacheAsync() override;
  // Removes data of another version.
  base::SharedTask<> DiscardCacheAsync(int version, std::string owner, std::int64_t generation);
  void RaiseOffersChanged() override;
  void RaiseInitialized() override;
  static base::FreeTask<Found> ReadAsync(std::shared_ptr<IEndlessOffersClient> client,
                                         std::vector<OfferInstance> instances, base::CancellationToken token);
  OffersSyncAllResult Adopt(const Found& found);
  std::optional<Record> KeptOffer(const std::string& instanceId) const;
  void CatchUp() override;
  std::vector<Record> UnconfirmedOffers() const;  // offers whose position the server may not have
  // Reports the position of an offer, unless the server has the same or a later one. Another device may have claimed
  // further slots.
  base::SharedTask<> ReportIfLaterAsync(Record offer, base::CancellationToken token);
  base::SharedTask<> ReportUnconfirmedAsync(base::CancellationToken token);
  void KeepOffers(const std::string& what);  // stores the offers in the background

  bool CanBeClaimed(const EndlessOffer& offer) const override;
  int CycleOf(const EndlessOffer& offer) const override { return offer.CurrentCycle(); }
  std::string NewClaimId(const EndlessOffer& offer) const override;
  void OnClaimEnded(EndlessOffer& offer) override { offer.OnClaimEnded(); }
  bool HasProduct(const EndlessOffer& offer, const OfferProduct& product) const override {
    return offer.Config().FindIndex(product.SlotId) >= 0;
  }
  base::SharedTask<> KeepClaimAsync(OfferPaidClaimPin claim) override;
  base::SharedTask<> KeepPositionAsync(Record offer, EndlessOfferCursor position);

  const std::shared_ptr<IEndlessOffersClient> client_;
  const std::shared_ptr<EndlessOfferCursorReporter> reporter_;
  const std::shared_ptr<EndlessOffersTrackerRegistry> trackers_;
};

}  // namespace server
