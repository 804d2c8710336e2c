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
  DeclinedWithTransactionId = 2,  // the player has not paid, but the store has a transaction id
  InstanceGone = 3,               // the offer has ended in the meantime
  SlotNoLongerAvailable = 4,
};
const base::EnumNames& NamesOf(OfferDiscardedPaidClaimReason);

// A product that the player may have paid for and can no longer get. The field names are part of the files on the
// device.
struct OfferDiscardedPaidClaim {
  std::string ClaimId;  // identifies the claim; never empty
  std::string OfferId, InstanceId, SlotId, ProductId;
  int Cycle = 0;                                  // for endless offers
  std::map<std::string, int> Rewards;             // amounts
  std::optional<std::string> StoreTransactionId;  // empty if the store has not sent one
  OfferDiscardedPaidClaimReason Reason = OfferDiscardedPaidClaimReason::Unspecified;
  std::string UserId = {};  // the account that may have paid
  static const base::Record& Fields();
  std::string ToText() const;
};

// Moves the claims of accounts that were merged into another one to that account. Removes the claims of deleted
// accounts.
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
