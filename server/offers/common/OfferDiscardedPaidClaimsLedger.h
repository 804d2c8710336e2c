#pragma once
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/offers/common/OfferStore.h"

namespace server {

// Keeps the paid claims of one kind of offers that cannot be delivered any more, until the player is helped. Each is
// kept and told once, however often it is recorded. From any thread.
class OfferDiscardedPaidClaimsLedger : public std::enable_shared_from_this<OfferDiscardedPaidClaimsLedger> {
 public:
  // Made on the main thread; the type is that of the stored object. Without a storage it only remembers them.
  OfferDiscardedPaidClaimsLedger(std::shared_ptr<IStorageService> storage, StorageType type,
                                 std::function<std::string()> currentUserId);

  // Whether it is on the disk. When it could not be written, it is with the next one, or at the end.
  base::SharedTask<bool> RecordAsync(OfferDiscardedPaidClaim claim, base::CancellationToken token = {});
  base::SharedEvent<void(const OfferDiscardedPaidClaim&)> OnPaidClaimDiscarded{"OnPaidClaimDiscarded"};  // main thread

  base::SharedTask<> CloseAsync();  // after what is being recorded, and told

 private:
  using Claims = std::vector<OfferDiscardedPaidClaim>;
  struct Outcome {
    bool isKept = false, isNews = false;
  };
  base::SharedTask<Outcome> RecordInTurnAsync(OfferDiscardedPaidClaim claim, base::CancellationToken token);
  base::SharedTask<Claims> ReadAsync(base::CancellationToken token);  // drops what is damaged
  base::SharedTask<> RemoveMalformedAsync();
  base::SharedTask<bool> WriteAsync(Claims claims);  // whether the last one was new to the disk
  bool ApplyPendingInvalidation();                   // whether the player has changed since the last time
  void Tell(const OfferDiscardedPaidClaim& claim) const;

  const std::shared_ptr<OfferStore> store_;  // or none
  const base::MainThread* const main_ = base::MainThread::Current();
  base::SharedSemaphore turn_{1};
  // With the turn:
  Claims unpersistedClaims_;     // without a store, all
  std::int64_t generation_ = 0;  // of the store, when they came
  bool isClosed_ = false;
};

}  // namespace server
