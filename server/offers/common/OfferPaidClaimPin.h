#pragma once
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferProduct.h"

namespace server {

// A claim that is kept until the player has what it gives him: from before he is asked for money, and what costs none
// from when it is due. The names of the fields are in files on the device.
struct OfferPaidClaimPin {
  std::string ClaimId;  // the same for the store, the server and the player's support
  std::string OfferId, InstanceId;
  int Cycle = 0;            // of an endless offer
  OfferProduct Product;     // as it was when he paid
  std::string UserId = {};  // who pays, also when he is not signed in yet
  static const base::Record& Fields();
  // What is kept of it when he cannot get it any more.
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
