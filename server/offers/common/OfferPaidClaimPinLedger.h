#pragma once
#include <set>

#include "server/offers/common/OfferPaidClaimPin.h"
#include "server/offers/common/OfferStore.h"

namespace server {

// How an offer makes sure that a payment is not forgotten.
class IOfferPaidClaimPinning {
 public:
  virtual ~IOfferPaidClaimPinning() = default;
  // Fails when it is not on the disk, or somebody works on the claim already.
  virtual base::SharedTask<> PinAsync(OfferPaidClaimPin pin) = 0;
  // Nothing is owed for it any more. Whether something was.
  virtual base::SharedTask<bool> UnpinAsync(std::string claimId) = 0;
  virtual void Abandon(const std::string& claimId) = 0;  // nobody works on it any more, and it stays pinned
};

// The pins of one kind of offers. From any thread.
class OfferPaidClaimPinLedger : public IOfferPaidClaimPinning,
                                public std::enable_shared_from_this<OfferPaidClaimPinLedger> {
 public:
  // The type is that of the stored object.
  OfferPaidClaimPinLedger(std::shared_ptr<IStorageService> storage, StorageType type,
                          std::function<std::string()> currentUserId);

  base::SharedTask<> PinAsync(OfferPaidClaimPin pin) override;
  base::SharedTask<bool> UnpinAsync(std::string claimId) override;
  void Abandon(const std::string& claimId) override;

  // In the step in which the player gets what he has paid for: the preferences then keep both or neither over a kill.
  void SetGiven(const std::string& claimId);
  bool IsGiven(const std::string& claimId) const;
  // Unpins a claim that was given, once that is on the disk. Fails when it cannot be written, and may be tried again.
  base::SharedTask<> SettleAsync(std::string claimId);

  // The player's that nobody works on, also of earlier runs of the game. The caller does now, until he unpins or
  // abandons them.
  base::SharedTask<std::vector<OfferPaidClaimPin>> TakeAbandonedAsync();
  std::int64_t InvalidationGeneration() const;  // grows when the player changes
  base::SharedTask<> CloseAsync() { return store_->CloseAsync(); }

 private:
  const std::function<std::string()> currentUserId_;
  const std::shared_ptr<OfferStore> store_;
  std::mutex mutex_;
  std::set<std::string> pinnedByThisProcess_;  // the claims that somebody works on
};

}  // namespace server
