#pragma once
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/offers/common/OfferProduct.h"

// Implemented by the game to charge the player for offers. Until the game has set these providers, the player can only
// claim free offers. Main thread only.
namespace server {

enum class OfferPaymentOutcome { Unknown = 0, Paid = 1, Declined = 2 };

struct OfferPayment {
  OfferPaymentOutcome Outcome = OfferPaymentOutcome::Unknown;
  std::optional<std::string> StoreTransactionId;  // empty if the store has not sent one
};

class IOffersPaymentProvider {
 public:
  virtual ~IOffersPaymentProvider() = default;
  // Lets the player buy a product of the store. Attach `claimId` to the payment, so that FindAsync can find it.
  virtual base::SharedTask<OfferPayment> PayAsync(std::string claimId, std::string productId) = 0;
  // Looks up the outcome of a payment that was begun, possibly in an earlier run of the game. Must not ask the player
  // to pay. Throws if the store cannot answer now; returns Unknown if the outcome will never be known.
  virtual base::SharedTask<OfferPayment> FindAsync(std::string claimId, std::string productId) = 0;
  // Gives the player a product that was claimed earlier, but not received. Give it through Preferences: these changes
  // then count exactly once, even if the game is killed. If this throws, the product counts as not given, and Deliver
  // is called again later.
  virtual void Deliver(const OfferProduct& product) = 0;
};

class IOffersRewardedVideoProvider {
 public:
  virtual ~IOffersRewardedVideoProvider() = default;
  // Returns whether the player has watched the video to its end.
  virtual base::SharedTask<bool> ShowAsync(std::string offerId) = 0;
};

}  // namespace server
