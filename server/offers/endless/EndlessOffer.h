#pragma once
#include "server/offers/common/OfferClaimPipeline.h"
#include "server/offers/common/OfferExpiryTimer.h"
#include "server/offers/endless/EndlessOffersCache.h"
#include "server/offers/endless/IEndlessOffersService.h"

namespace server {

class EndlessOffer : public IEndlessOffer {
 public:
  // Throws if the record is invalid.
  EndlessOffer(EndlessOffersCachedOfferRecord record, bool isConfirmedByServer);

  const std::string& OfferId() const override { return record_.InstanceId; }  // each instance has one offer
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

  const EndlessOffersCachedOfferRecord& Record() const { return record_; }  // for storing it on the device
  // Applies the player's position from the server: the next slot, and the number of completed rounds. Ignores an
  // earlier position than the present one. A position that arrives during a claim is applied when the claim has ended.
  // Throws if the offer does not have the slot, or if the number is negative.
  void ApplyServerCursor(const EndlessOfferCursor& position);
  // Applies the position after the player's own claim, without delay.
  void ApplyClaimedPosition(const EndlessOfferCursor& position);
  // Continues from the position in an earlier version of the offer. If the slots are the same, a slot that the player
  // has seen stays marked.
  void TakeOver(const EndlessOffersCachedOfferRecord& earlier);
  void MarkDisplayedOrSkipped();
  // Applies the server's current description. Returns false if its slots differ: then create a new offer.
  bool Refresh(const EndlessOffersCachedOfferRecord& record);
  void RaiseUpdated();
  void Dispose() { stateTimer_.Dispose(); }  // call when the offer is removed; it raises no more events

  const std::shared_ptr<OfferClaimPipeline>& ClaimPipeline() const { return claimPipeline_; }
  bool IsClaimInFlight() const { return claimPipeline_->IsClaimInFlight(); }
  // Call if this offer replaces `earlier`, so that a running claim blocks both.
  void ShareClaims(const EndlessOffer& earlier) { claimPipeline_ = earlier.claimPipeline_; }
  void OnClaimEnded();

  // ---- for callers outside this game ----
  void MarkConfirmedByServer(bool confirmed) { isConfirmedByServer_ = confirmed; }

 private:
  void CheckPosition(const EndlessOfferCursor& position) const;
  void OnStateChanged();

  EndlessOffersCachedOfferRecord record_;
  std::vector<OfferProduct> products_;
  std::string structuralFingerprint_, presentationFingerprint_;
  bool isConfirmedByServer_;
  std::shared_ptr<OfferClaimPipeline> claimPipeline_ = std::make_shared<OfferClaimPipeline>();
  std::optional<EndlessOfferCursor> serverCursor_;  // received during a claim
  // The state at the latest OnUpdated. After the device has slept, stateTimer_ is late. A sync then finds the change by
  // comparing with this value.
  OfferState told_;
  OfferExpiryTimer stateTimer_;
};

}  // namespace server
