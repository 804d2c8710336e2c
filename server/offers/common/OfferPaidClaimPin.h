#pragma once
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferProduct.h"

namespace server {

// A claim that is stored until the player has received the product. If the product costs money, the claim is stored
// before the payment; if it costs a video, after the video. The field names are part of the files on the device.
struct OfferPaidClaimPin {
  std::string ClaimId;  // the id that the store, the server and the player support get
  std::string OfferId, InstanceId;
  int Cycle = 0;            // for endless offers
  OfferProduct Product;     // as it was at the time of the payment
  std::string UserId = {};  // the account that has the offer
  static const base::Record& Fields();
  // The record for a claim that the player can no longer get.
  OfferDiscardedPaidClaim ToDiscarded(OfferDiscardedPaidClaimReason reason,
                                      std::optional<std::string> storeTransactionId) const;
};

struct OfferPaidClaimPins {
  std::vector<OfferPaidClaimPin> Pins;
};
class SingleOfferPaidClaimPinsCache : public StorageObject<SingleOfferPaidClaimPinsCache>, public OfferPaidClaimPins {
 public:
  static constexpr bool IsOfAllAccounts = true;
  static const base::Record& Fields();
  void OnLoaded() override { GiveToSuccessors(Pins); }
};
class EndlessOfferPaidClaimPinsCache : public StorageObject<EndlessOfferPaidClaimPinsCache>, public OfferPaidClaimPins {
 public:
  static constexpr bool IsOfAllAccounts = true;
  static const base::Record& Fields();
  void OnLoaded() override { GiveToSuccessors(Pins); }
};

}  // namespace server
