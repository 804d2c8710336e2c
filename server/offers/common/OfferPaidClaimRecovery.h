#pragma once
#include "server/offers/common/IOffersPaymentProvider.h"
#include "server/offers/common/OfferPaidClaimPinLedger.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// Implemented by the service of each kind of offers. Main thread only.
class IOfferPaidClaimRecoveryFamily {
 public:
  virtual ~IOfferPaidClaimRecoveryFamily() = default;
  // Returns why the claim can no longer be delivered, or Unspecified if it can. Throws if that is not known now.
  virtual OfferDiscardedPaidClaimReason WhyGone(const OfferPaidClaimPin& pin) const = 0;
  // Stores on the device that the player has claimed this product, and then tells the server. Repeated calls for one
  // claim have no further effect.
  virtual base::SharedTask<> KeepClaimAsync(OfferPaidClaimPin pin) = 0;
};

// Makes sure that the player gets each paid product exactly once, even if the game is killed between the payment and
// the claim. Products that the player can no longer get are recorded for the player support. Main thread only.
class OfferPaidClaimRecovery : public std::enable_shared_from_this<OfferPaidClaimRecovery> {
 public:
  using Payments = std::shared_ptr<IOffersPaymentProvider>;
  // Returns whether the claim is stored.
  using RecordDiscarded = std::function<base::SharedTask<bool>(OfferDiscardedPaidClaim)>;
  OfferPaidClaimRecovery(std::shared_ptr<OfferPaidClaimPinLedger> pins, RecordDiscarded recordDiscarded,
                         std::weak_ptr<IOfferPaidClaimRecoveryFamily> family);

  // Charges the player for a claim. After a payment, call KeepClaimAsync, give the product, and call OnGiven. If
  // KeepClaimAsync fails, call Abandon of the ledger instead: RecoverAsync then delivers the product later.
  base::SharedTask<sdk::Result<OfferPayment, OffersError>> PayAsync(Payments payments, OfferPaidClaimPin pin);
  // Call in the same frame in which the player receives the product.
  void OnGiven(const std::string& claimId);
  // Delivers paid claims that the player has not received. Call when the server's offers are known. Skips claims from
  // PayAsync until OnGiven or Abandon, and claims that another call of RecoverAsync is delivering.
  base::SharedTask<> RecoverAsync(Payments payments);

 private:
  // Releases the claim when `work` has ended; never fails.
  base::SharedTask<> EndAsync(base::SharedTask<> work, std::string claimId);
  base::SharedTask<> RecoverOneAsync(Payments payments, OfferPaidClaimPin pin);
  base::SharedTask<> DiscardAsync(OfferPaidClaimPin pin, OfferDiscardedPaidClaimReason reason, OfferPayment payment);

  const std::shared_ptr<OfferPaidClaimPinLedger> pins_;
  const RecordDiscarded recordDiscarded_;
  const std::weak_ptr<IOfferPaidClaimRecoveryFamily> family_;
};

}  // namespace server
