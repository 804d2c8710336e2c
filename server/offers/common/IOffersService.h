#pragma once
#include <memory>

#include "server/offers/common/IOffer.h"
#include "server/offers/common/OfferDiscardedPaidClaimsLedger.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// The player's offers of one kind. Those of the last sign-in are there again after a start, also without a network.
// Main thread.
class IOffersService {
 public:
  virtual ~IOffersService() = default;

  // Asks the server, and reports what it has not heard of yet. Done after each sign-in by itself.
  virtual base::SharedTask<sdk::Result<OffersSyncAllResult, OffersError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual void MarkDisplayed(const std::string& offerId) = 0;  // the player sees it
  // Claims what is free; the rest is NotSupported. The rewards are the player's as soon as this succeeds: give them at
  // once. The server hears of it sooner or later, also when the game is killed, and counts it once.
  virtual base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) = 0;
  // For whoever takes the player's money and then cannot give him what he paid for.
  virtual std::shared_ptr<OfferDiscardedPaidClaimsLedger> DiscardedPaidClaims() const = 0;

  base::SharedEvent<void()> OnInitialized{"OnInitialized"};      // the first offers are there
  base::SharedEvent<void()> OnOffersChanged{"OnOffersChanged"};  // others than before
};

}  // namespace server
