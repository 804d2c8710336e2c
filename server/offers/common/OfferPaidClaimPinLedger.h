#pragma once
#include <set>

#include "server/offers/common/OfferPaidClaimPin.h"
#include "server/offers/common/OfferStore.h"

namespace server {

// Stores each claim until the player has received the product, so that no payment is forgotten.
class IOfferPaidClaimPinning {
 public:
  virtual ~IOfferPaidClaimPinning() = default;
  // Stores the claim, which is then in use until UnpinAsync or Abandon. Fails if the claim cannot be written, or is in
  // use already.
  virtual base::FreeTask<> PinAsync(OfferPaidClaimPin pin) = 0;
  // Removes the claim, since nothing is owed for it any more. Returns whether it was pinned.
  virtual base::FreeTask<bool> UnpinAsync(std::string claimId) = 0;
  virtual void Abandon(const std::string& claimId) = 0;  // releases the claim for a later recovery; it stays pinned
};

// The pinned claims of one kind of offers. Thread-safe.
class OfferPaidClaimPinLedger : public IOfferPaidClaimPinning,
                                public std::enable_shared_from_this<OfferPaidClaimPinLedger> {
 public:
  // `type` is the class of the stored object, such as SingleOfferPaidClaimPinsCache.
  OfferPaidClaimPinLedger(std::shared_ptr<IStorageService> storage, StorageType type,
                          std::function<std::string()> currentUserId);

  base::FreeTask<> PinAsync(OfferPaidClaimPin pin) override;
  base::FreeTask<bool> UnpinAsync(std::string claimId) override;
  void Abandon(const std::string& claimId) override;

  // Call in the same frame in which the player receives the product: Preferences then store both or neither, even if
  // the game is killed.
  void SetGiven(const std::string& claimId);
  bool IsGiven(const std::string& claimId) const;
  // Saves Preferences, and then unpins a claim marked by SetGiven. If either fails, the caller may try again.
  base::SharedTask<> SettleAsync(std::string claimId);

  // Returns the player's claims that are not in use, including those of earlier runs of the game. They are then in use:
  // the caller must unpin or abandon each of them.
  base::FreeTask<std::vector<OfferPaidClaimPin>> TakeAbandonedAsync();
  std::int64_t InvalidationGeneration() const;  // changes when the player signs out or another signs in
  base::SharedTask<> CloseAsync() { return store_->CloseAsync(); }

 private:
  const std::function<std::string()> currentUserId_;
  const std::shared_ptr<OfferStore> store_;
  std::mutex mutex_;
  std::set<std::string> pinnedByThisProcess_;  // ids of the claims in use
};

}  // namespace server
