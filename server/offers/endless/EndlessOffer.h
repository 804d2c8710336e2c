#pragma once
#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/IEndlessOffersService.h"

namespace server {

class EndlessOffer : public IEndlessOffer {
 public:
  // The record must have been checked.
  EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer);

  const std::string& OfferId() const override { return record_.InstanceId; }
  OfferState State() const override { return record_.StateNow(); }
  const OfferProduct& Product() const override;
  const std::vector<OfferProduct>& Products() const override { return products_; }
  const EndlessOfferServerConfig& Config() const override { return record_.Config; }
  int CurrentCycle() const override { return record_.Cycle; }
  bool HasBeenDisplayedOrSkipped() const override { return record_.HasBeenDisplayedOrSkipped; }
  bool IsConfirmedByServer() const override { return isConfirmedByServer_; }

  const EndlessOffersCachedOfferRecord& Record() const { return record_; }  // to be kept on the device
  // Never moves back. Throws when there is no such slot or cycle.
  void ApplyServerCursor(const EndlessOfferCursor& position);
  void MarkDisplayed();
  // Takes over what the server says now, unless other things can be claimed: that is another offer.
  bool Refresh(const EndlessOffersCachedOfferRecord& record);
  void Dispose() { stateTimer_.Dispose(); }  // it is no longer the player's, and tells nothing any more

 private:
  void OnStateChanged();

  EndlessOffersCachedOfferRecord record_;
  std::vector<OfferProduct> products_;
  bool isConfirmedByServer_;
  OfferExpiryTimer stateTimer_;
};

}  // namespace server
