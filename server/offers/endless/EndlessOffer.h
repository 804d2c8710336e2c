#pragma once
#include "server/offers/common/OfferClaimPipeline.h"
#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/IEndlessOffersService.h"

namespace server {

class EndlessOffer : public IEndlessOffer {
 public:
  // Throws when the record is no use.
  EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer);

  const std::string& OfferId() const override { return record_.InstanceId; }  // there is one for each
  const std::string& InstanceId() const override { return record_.InstanceId; }
  OfferState State() const override { return record_.StateNow(); }
  const OfferProduct& Product() const override;
  const std::vector<OfferProduct>& Products() const override { return products_; }
  const EndlessOfferServerConfig& Config() const override { return record_.Config; }
  int CurrentCycle() const override { return record_.Cycle; }
  bool HasBeenDisplayedOrSkipped() const override { return record_.HasBeenDisplayedOrSkipped; }
  bool IsConfirmedByServer() const override { return isConfirmedByServer_; }
  OfferType Type() const { return record_.Config.OfferType; }
  const std::string& StructuralFingerprint() const { return structuralFingerprint_; }
  const std::string& PresentationFingerprint() const { return presentationFingerprint_; }

  const EndlessOffersCachedOfferRecord& Record() const { return record_; }  // to be kept on the device
  // Never moves back, and waits while the player claims. Throws when there is no such slot or cycle.
  void ApplyServerCursor(const EndlessOfferCursor& position);
  void ApplyClaimedPosition(const EndlessOfferCursor& position);  // of the player's own claim: at once
  // Goes on where the player was in an earlier one. When that had the same slots, he need not see his again.
  void TakeOver(const EndlessOffersCachedOfferRecord& earlier);
  void MarkDisplayedOrSkipped();
  void MarkConfirmedByServer(bool confirmed) { isConfirmedByServer_ = confirmed; }
  // Takes over what the server says now, unless other things can be claimed: that is another offer.
  bool Refresh(const EndlessOffersCachedOfferRecord& record);
  void RaiseUpdated();
  void Dispose() { stateTimer_.Dispose(); }  // it is no longer the player's, and tells nothing any more

  const std::shared_ptr<OfferClaimPipeline>& ClaimPipeline() const { return claimPipeline_; }
  bool IsClaimInFlight() const { return claimPipeline_->IsClaimInFlight(); }
  void ShareClaims(const EndlessOffer& earlier) { claimPipeline_ = earlier.claimPipeline_; }  // it is the same offer
  void OnClaimEnded();

 private:
  void CheckPosition(const EndlessOfferCursor& position) const;
  void OnStateChanged();

  EndlessOffersCachedOfferRecord record_;
  std::vector<OfferProduct> products_;
  std::string structuralFingerprint_, presentationFingerprint_;
  bool isConfirmedByServer_;
  std::shared_ptr<OfferClaimPipeline> claimPipeline_ = std::make_shared<OfferClaimPipeline>();
  std::optional<EndlessOfferCursor> serverCursor_;  // that came during a claim
  OfferState told_;  // by OnUpdated; after a sleep the device's timers are late, and an answer may come first
  OfferExpiryTimer stateTimer_;
};

}  // namespace server
