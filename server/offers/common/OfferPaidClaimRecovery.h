#pragma once
#include "server/offers/common/IOffersPaymentProvider.h"
#include "server/offers/common/OfferPaidClaimPinLedger.h"
#include "server/offers/common/OffersResult.h"

namespace server {

// What one kind of offers knows of its paid claims. Main thread.
class IOfferPaidClaimRecoveryFamily {
 public:
  virtual ~IOfferPaidClaimRecoveryFamily() = default;
  // Unspecified: it is not. Throws when nobody can say that now.
  virtual OfferDiscardedPaidClaimReason WhyGone(const OfferPaidClaimPin& pin) const = 0;
  virtual base::SharedTask<> KeepClaimAsync(OfferPaidClaimPin pin) = 0;  // counts it, once however often it is asked
};

// Sees to it that the player gets what he has paid for, once, whatever happens between the payment and the claim; what
// he cannot get any more is recorded for his support. Main thread.
class OfferPaidClaimRecovery : public std::enable_shared_from_this<OfferPaidClaimRecovery> {
 public:
  using Payments = std::shared_ptr<IOffersPaymentProvider>;
  using RecordDiscarded = std::function<base::SharedTask<bool>(OfferDiscardedPaidClaim)>;  // whether it is kept
  OfferPaidClaimRecovery(std::shared_ptr<OfferPaidClaimPinLedger> pins, RecordDiscarded recordDiscarded,
                         std::weak_ptr<IOfferPaidClaimRecoveryFamily> family);

  // Lets the player pay for a claim. When he has, the claim is to be kept and then given, or abandoned.
  base::SharedTask<sdk::Result<OfferPayment, OffersError>> PayAsync(Payments payments, OfferPaidClaimPin pin);
  // The caller gives him what he has paid for, in this step.
  void OnGiven(const std::string& claimId);
  // Once it is known which offers there are. Claims that somebody works on are left alone.
  base::SharedTask<> RecoverAsync(Payments payments);

 private:
  base::SharedTask<> EndAsync(base::SharedTask<> work, std::string claimId);  // never fails
  base::SharedTask<> RecoverOneAsync(Payments payments, OfferPaidClaimPin pin);
  base::SharedTask<> DiscardAsync(OfferPaidClaimPin pin, OfferDiscardedPaidClaimReason reason, OfferPayment payment);

  const std::shared_ptr<OfferPaidClaimPinLedger> pins_;
  const RecordDiscarded recordDiscarded_;
  const std::weak_ptr<IOfferPaidClaimRecoveryFamily> family_;
};

}  // namespace server
