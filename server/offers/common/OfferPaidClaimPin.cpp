/*
 * Lists the fields under which pins and their two caches are stored, and flattens a pin into the
 * record of a discarded claim, adding the reason and the transaction id, which the pin itself does
 * not hold.
 */
#include "server/offers/common/OfferPaidClaimPin.h"

namespace server {
RECORD_FIELDS(OfferPaidClaimPin, ClaimId, OfferId, InstanceId, Cycle, Product, UserId)
RECORD_FIELDS(SingleOfferPaidClaimPinsCache, Pins)
RECORD_FIELDS(EndlessOfferPaidClaimPinsCache, Pins)

OfferDiscardedPaidClaim OfferPaidClaimPin::ToDiscarded(OfferDiscardedPaidClaimReason reason,
                                                       std::optional<std::string> storeTransactionId) const {
  return {ClaimId,
          OfferId,
          InstanceId,
          Product.SlotId,
          Product.Price.ProductId,
          Cycle,
          Product.ConfiguredRewards,
          std::move(storeTransactionId),
          reason,
          UserId};
}

}  // namespace server
