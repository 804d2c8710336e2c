#pragma once
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferStore.h"

namespace server {

// Stores claims that the player has paid for and that can no longer be delivered, for one kind of offers. Player
// support needs them to help the player. Each claim is stored and announced once, even if it is recorded repeatedly.
// Thread-safe.
class OfferDiscardedPaidClaimsLedger : public std::enable_shared_from_this<OfferDiscardedPaidClaimsLedger> {
 public:
  // Construct on the main thread. `type` is the stored class. Without a storage the claims are only kept in memory.
  OfferDiscardedPaidClaimsLedger(std::shared_ptr<IStorageService> storage, StorageType type,
                                 std::function<std::string()> currentUserId);

  // Returns whether the claim is stored: on the disk, or in memory if there is no storage. If it could not be written,
  // it is written with the next one, or in CloseAsync, unless the player's stored data is dropped before.
  base::FreeTask<bool> RecordAsync(OfferDiscardedPaidClaim claim, base::CancellationToken token = {});
  // Raised on the main thread.
  base::SharedEvent<void(const OfferDiscardedPaidClaim&)> OnPaidClaimDiscarded{"OnPaidClaimDiscarded"};

  base::FreeTask<> CloseAsync();  // waits until claims under way are recorded and announced

 private:
  using Claims = std::vector<OfferDiscardedPaidClaim>;
  struct Outcome {
    bool isKept = false, isNews = false;
  };
  base::FreeTask<Outcome> RecordInTurnAsync(OfferDiscardedPaidClaim claim, base::CancellationToken token);
  base::FreeTask<Claims> ReadAsync(base::CancellationToken token);  // drops damaged records
  base::FreeTask<> RemoveMalformedAsync();
  base::FreeTask<bool> WriteAsync(Claims claims);  // returns false if the last claim was stored before
  bool ApplyPendingInvalidation();                 // true if the player's data was dropped since the last call
  void Tell(const OfferDiscardedPaidClaim& claim) const;

  const std::shared_ptr<OfferStore> store_;  // may be null
  const base::MainThread* const main_ = base::MainThread::Current();
  base::SharedSemaphore turn_{1};
  // Use only while holding `turn_`:
  Claims unpersistedClaims_;     // all claims if there is no store
  std::int64_t generation_ = 0;  // the store's generation when the claims were recorded
  bool isClosed_ = false;
};

}  // namespace server
