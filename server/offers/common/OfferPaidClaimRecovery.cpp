/*
 * Takes a claim from payment to delivery, and finishes claims that were interrupted on the way.
 * PayAsync pins the claim before it charges the player, and OnGiven marks and settles it once the
 * product is given. RecoverAsync takes over the pins that are not in use, and RecoverOneAsync
 * settles, discards or delivers each of them. The ledger's generation is compared after waiting,
 * so that work begun for one player does not go on for another. A failed step leaves the pin
 * stored for a later attempt.
 */
#include "server/offers/common/OfferPaidClaimRecovery.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/offers/common/OffersLogger.h"

namespace server {
using base::SharedTask;
using enum OfferDiscardedPaidClaimReason;

OfferPaidClaimRecovery::OfferPaidClaimRecovery(std::shared_ptr<OfferPaidClaimPinLedger> pins,
                                               RecordDiscarded recordDiscarded,
                                               std::weak_ptr<IOfferPaidClaimRecoveryFamily> family)
    : pins_(base::Given(std::move(pins), "pins")),
      recordDiscarded_(base::Given(std::move(recordDiscarded), "recordDiscarded")),
      family_(std::move(family)) {
  if (family_.expired()) throw base::ArgumentNullError("family");
}

SharedTask<sdk::Result<OfferPayment, OffersError>> OfferPaidClaimRecovery::PayAsync(Payments payments,
                                                                                    OfferPaidClaimPin pin) {
  using enum OffersError;
  base::Given(payments, "payments");
  const std::int64_t generation = pins_->InvalidationGeneration();
  // The pin must be stored before the charge: if the game is killed while the store is open,
  // RecoverAsync can still find the claim.
  const auto pinning = co_await base::Settled(pins_->PinAsync(pin));
  if (pinning.Failure()) co_return sdk::Error(RequestFailed, pinning.Failure());
  const auto paying = co_await base::Settled(
      sdk::InvokeAsync([&] { return payments->PayAsync(pin.ClaimId, pin.Product.Price.ProductId); }));
  const OfferPayment payment = paying.HasSucceeded() ? paying.Result() : OfferPayment();
  if (payment.Outcome == OfferPaymentOutcome::Paid) co_return payment;
  if (payment.Outcome == OfferPaymentOutcome::Unknown) {
    OffersLog().Warn("The payment for claim '{}' has no outcome yet; the game asks for the outcome again later. {}",
                     pin.ClaimId, base::Describe(paying.Failure()));
    pins_->Abandon(pin.ClaimId);
    co_return sdk::Error(RequestFailed, std::string("The outcome of the payment is not known."));
  }
  // If the player has left, the claim is recovered when the player signs in again.
  const bool hasLeft = generation != pins_->InvalidationGeneration();
  // A failure to discard is swallowed here, since the pin then stays stored and a later recovery
  // deals with it.
  if (!hasLeft) co_await base::Settled(DiscardAsync(pin, DeclinedWithTransactionId, payment));
  pins_->Abandon(pin.ClaimId);
  co_return sdk::Error(Cancelled, std::string("The player did not pay."));
}

SharedTask<> OfferPaidClaimRecovery::RecoverAsync(Payments payments) {
  base::Given(payments, "payments");
  const auto taking = co_await base::Settled(pins_->TakeAbandonedAsync());
  if (taking.Failure()) {
    OffersLog().Warn("The paid claims cannot be read, and are not recovered now: {}", base::Describe(taking.Failure()));
    co_return;
  }
  std::vector<base::AnySharedTask> all;  // in parallel, since the store may take long for one of them
  for (const OfferPaidClaimPin& pin : taking.Result()) {
    // EndAsync catches the failure of each claim, so one that fails does not keep the others from
    // being recovered.
    all.push_back(EndAsync(RecoverOneAsync(payments, pin), pin.ClaimId));
  }
  co_await base::AllOf(std::move(all));
}

void OfferPaidClaimRecovery::OnGiven(const std::string& claimId) {
  pins_->SetGiven(claimId);
  sdk::Forget(EndAsync(pins_->SettleAsync(claimId), claimId));
}

SharedTask<> OfferPaidClaimRecovery::EndAsync(SharedTask<> work, std::string claimId) {
  // Settled keeps a failure from skipping Abandon. Otherwise the id would stay reserved, and
  // TakeAbandonedAsync would pass over this claim until the game restarts.
  co_await base::Settled(work);
  pins_->Abandon(claimId);
  if (!work.Failure()) co_return;
  OffersLog().Warn("The paid claim '{}' is not completed yet, and will be tried again: {}", claimId,
                   base::Describe(work.Failure()));
}

SharedTask<> OfferPaidClaimRecovery::RecoverOneAsync(Payments payments, OfferPaidClaimPin pin) {
  // The mark means that the product was delivered but the pin not yet removed, so only the
  // settling is repeated and nothing is delivered again.
  if (pins_->IsGiven(pin.ClaimId)) co_return co_await pins_->SettleAsync(pin.ClaimId);
  const std::int64_t generation = pins_->InvalidationGeneration();
  // Claims for products that cost no money are pinned only when the product is due.
  OfferPayment payment = {OfferPaymentOutcome::Paid, {}};
  if (pin.Product.Price.Type == OfferPriceType::Iap) {
    payment = co_await payments->FindAsync(pin.ClaimId, pin.Product.Price.ProductId);
  }
  const auto family = family_.lock();
  if (!family || generation != pins_->InvalidationGeneration()) co_return;  // the player has signed out
  // The outcome of the payment overrides the family's reason: for an offer that is gone and a
  // payment that was declined, the reason is DeclinedWithTransactionId. If WhyGone throws, the pin
  // stays for the next recovery.
  OfferDiscardedPaidClaimReason reason = family->WhyGone(pin);
  if (payment.Outcome == OfferPaymentOutcome::Unknown) reason = PaymentOutcomeUnknown;
  if (payment.Outcome == OfferPaymentOutcome::Declined) reason = DeclinedWithTransactionId;
  if (reason != Unspecified) co_return co_await DiscardAsync(pin, reason, payment);
  co_await family->KeepClaimAsync(pin);
  // The player may have signed out while the claim was being kept, and the product must not go to
  // the next account.
  if (generation != pins_->InvalidationGeneration()) co_return;
  payments->Deliver(pin.Product);
  // Nothing may be awaited between Deliver and this mark, since both have to fall in the same
  // frame.
  pins_->SetGiven(pin.ClaimId);
  co_await pins_->SettleAsync(pin.ClaimId);
}

SharedTask<> OfferPaidClaimRecovery::DiscardAsync(OfferPaidClaimPin pin, OfferDiscardedPaidClaimReason reason,
                                                  OfferPayment payment) {
  // A declined payment without a transaction leaves nothing to record, so its pin is removed
  // without calling recordDiscarded_.
  const bool wasNeverPaid = payment.Outcome == OfferPaymentOutcome::Declined && !payment.StoreTransactionId;
  // If the claim could not be recorded, it stays pinned, and this is tried again.
  if (wasNeverPaid || co_await recordDiscarded_(pin.ToDiscarded(reason, payment.StoreTransactionId))) {
    co_await pins_->UnpinAsync(pin.ClaimId);
  }
}

}  // namespace server
