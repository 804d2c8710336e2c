#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/core/session/FormerAccounts.h"
#include "server/storage/StorageObject.h"

namespace server {

enum class OfferDiscardedPaidClaimReason {
  Unspecified = 0,
  PaymentOutcomeUnknown = 1,
  DeclinedWithTransactionId = 2,  // though the store knows of a payment
  InstanceGone = 3,               // the offer has ended meanwhile
  SlotNoLongerAvailable = 4,
};
const base::EnumNames& NamesOf(OfferDiscardedPaidClaimReason);

// Something that a player may have paid for and cannot get any more. The names of the fields are in files on the
// device.
struct OfferDiscardedPaidClaim {
  std::string ClaimId;  // the same for the same claim; never empty
  std::string OfferId, InstanceId, SlotId, ProductId;
  int Cycle = 0;                                  // of an endless offer
  std::map<std::string, int> Rewards;             // amounts
  std::optional<std::string> StoreTransactionId;  // none: the store has told none
  OfferDiscardedPaidClaimReason Reason = OfferDiscardedPaidClaimReason::Unspecified;
  std::string UserId = {};  // who may have paid
  static const base::Record& Fields();
  std::string ToText() const;
};

// The claims of accounts that are no more belong to those that they have become part of; with a deleted one they end.
template <class Claim>
void GiveToSuccessors(std::vector<Claim>& claims) {
  const auto hasEnded = [](const Claim& claim) {
    return !claim.UserId.empty() && FormerAccounts::SuccessorOf(claim.UserId).empty();
  };
  std::erase_if(claims, hasEnded);
  for (Claim& claim : claims) claim.UserId = FormerAccounts::SuccessorOf(claim.UserId);
}

struct OfferDiscardedPaidClaims {
  std::vector<OfferDiscardedPaidClaim> Claims;  // in the order in which they were recorded
};
class SingleOffersDiscardedPaidClaimsCache : public StorageObject<SingleOffersDiscardedPaidClaimsCache>,
                                             public OfferDiscardedPaidClaims {
 public:
  static constexpr bool IsOfAllAccounts = true;
  static const base::Record& Fields();
  void OnLoaded() override { GiveToSuccessors(Claims); }
};
class EndlessOffersDiscardedPaidClaimsCache : public StorageObject<EndlessOffersDiscardedPaidClaimsCache>,
                                              public OfferDiscardedPaidClaims {
 public:
  static constexpr bool IsOfAllAccounts = true;
  static const base::Record& Fields();
  void OnLoaded() override { GiveToSuccessors(Claims); }
};

}  // namespace server
