#pragma once
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "server/offers/common/OfferProduct.h"

// What only the game can do for offers that are not free. It gives these to the services, which refuse to sell anything
// until then. Main thread.
namespace server {

enum class OfferPaymentOutcome { Unknown = 0, Paid = 1, Declined = 2 };

struct OfferPayment {
  OfferPaymentOutcome Outcome = OfferPaymentOutcome::Unknown;
  std::optional<std::string> StoreTransactionId;  // none: the store has told none
};

class IOffersPaymentProvider {
 public:
  virtual ~IOffersPaymentProvider() = default;
  // Lets the player buy a product of the store. The claim's id goes along with the payment.
  virtual base::SharedTask<OfferPayment> PayAsync(std::string claimId, std::string productId) = 0;
  // What became of a payment that has been begun, perhaps in an earlier run of the game. Nobody is asked to pay. Fails
  // when the store cannot tell now; Unknown means that it never will.
  virtual base::SharedTask<OfferPayment> FindAsync(std::string claimId, std::string productId) = 0;
  // The player has claimed it earlier, and gets it only now. What this call changes in the preferences is his once,
  // whenever the game is killed. When it throws, he has nothing, and it is called again later.
  virtual void Deliver(const OfferProduct& product) = 0;
};

class IOffersRewardedVideoProvider {
 public:
  virtual ~IOffersRewardedVideoProvider() = default;
  virtual base::SharedTask<bool> ShowAsync(std::string offerId) = 0;  // whether the player has seen it to its end
};

}  // namespace server
