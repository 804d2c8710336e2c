#pragma once
#include <memory>

#include "server/offers/common/IOffer.h"
#include "server/offers/common/IOffersPaymentProvider.h"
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
  // The rewards are the player's as soon as this succeeds: give them at once, by the preferences, which keep them over
  // a kill. A routine is too late, it stands still while the phone's shop covers the game. The server hears of it
  // sooner or later, also when the game is killed, and counts it once. What costs money or a video is NotSupported
  // without the provider that asks the player for it, and Cancelled when he does not give it.
  virtual base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) = 0;
  // It also delivers what the player could not be given before a kill, whatever its price.
  virtual void SetPaymentProvider(std::shared_ptr<IOffersPaymentProvider> provider) = 0;
  // What the player has paid for and cannot get any more.
  virtual std::shared_ptr<OfferDiscardedPaidClaimsLedger> DiscardedPaidClaims() const = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;  // once; whoever asks again waits for the same

  base::SharedEvent<void()> OnInitialized{"OnInitialized"};      // the first offers are there
  base::SharedEvent<void()> OnOffersChanged{"OnOffersChanged"};  // others than before
};

}  // namespace server
