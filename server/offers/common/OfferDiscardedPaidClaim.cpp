/*
 * Lists the fields of discarded paid claims and of their two caches, and gives a short text for a
 * claim.
 */
#include "server/offers/common/OfferDiscardedPaidClaim.h"

#include "base/Text.h"

namespace server {
ENUM_NUMBERS(OfferDiscardedPaidClaimReason, Unspecified, PaymentOutcomeUnknown, DeclinedWithTransactionId, InstanceGone,
             SlotNoLongerAvailable)
RECORD_FIELDS(OfferDiscardedPaidClaim, ClaimId, OfferId, InstanceId, SlotId, ProductId, Cycle, Rewards,
              StoreTransactionId, Reason, UserId)
RECORD_FIELDS(SingleOffersDiscardedPaidClaimsCache, Claims)
RECORD_FIELDS(EndlessOffersDiscardedPaidClaimsCache, Claims)

std::string OfferDiscardedPaidClaim::ToText() const {
  // The account, product, rewards, cycle and store transaction id are left out, so the text alone
  // does not tell them.
  return base::Format("OfferDiscardedPaidClaim(claim={}, offer={}, instance={}, slot={}, reason={})", ClaimId, OfferId,
                      InstanceId, SlotId, base::NameOf(Reason));
}

}  // namespace server
