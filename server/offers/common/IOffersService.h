#pragma once
#include <memory>

#include "server/offers/common/IOffer.h"
#include "server/offers/common/IOffersPaymentProvider.h"
#include "server/offers/common/OfferDiscardedPaidClaimsLedger.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// The player's offers of one kind. After a start the offers of the last sign-in are available again, even without a
// network. Main thread only.
class IOffersService {
 public:
  virtual ~IOffersService() = default;

  // Gets the offers from the server, and reports changes that the server does not know yet. Runs automatically after
  // each sign-in.
  virtual base::SharedTask<sdk::Result<OffersSyncAllResult, OffersError>> SyncAllAsync(
      base::CancellationToken token = {}) = 0;
  virtual void MarkDisplayed(const std::string& offerId) = 0;  // call when the player sees the offer
  // Claims the offer's next product. When the task succeeds, the caller must give the rewards before it waits for
  // anything else, and through Preferences, which survive a kill. Do not use a routine: routines stand still while the
  // phone's store covers the game. The server learns of the claim even if the game is killed, and counts it once.
  // Offers for money or a video fail with NotSupported without their provider, and with Cancelled if the player
  // declines.
  virtual base::SharedTask<sdk::Result<OfferProduct, OffersError>> ClaimAsync(std::string offerId) = 0;
  // Sets the provider that charges the player. It also delivers claimed products, even free ones, that the player has
  // not received because the game was killed.
  virtual void SetPaymentProvider(std::shared_ptr<IOffersPaymentProvider> provider) = 0;
  // Products that the player has paid for and can no longer get.
  virtual std::shared_ptr<OfferDiscardedPaidClaimsLedger> DiscardedPaidClaims() const = 0;
  virtual base::SharedTask<> ShutdownAsync() = 0;  // ends the service; repeated calls return the same task

  // Raised once, as soon as the player's offers are known, from the device or from the server.
  base::SharedEvent<void()> OnInitialized{"OnInitialized"};
  base::SharedEvent<void()> OnOffersChanged{"OnOffersChanged"};  // raised when the list of offers has changed
};

}  // namespace server
