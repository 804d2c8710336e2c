#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "server/storage/StorageSignals.h"

namespace server {

// Notifies an OfferStore when its data no longer belongs to the current player: the storage has dropped it, a sign-out
// has begun, or Rearm finds another player signed in. Thread-safe.
class OfferStorageOwnerWatch : public std::enable_shared_from_this<OfferStorageOwnerWatch> {
 public:
  using Handler = StorageInvalidationSubscription::Handler;
  static inline const std::vector<StorageType> EveryType = {};

  // `currentUserId` returns empty if no player is signed in; it may be null.
  static std::shared_ptr<OfferStorageOwnerWatch> Create(std::shared_ptr<IStorageService> storage, Handler onInvalidated,
                                                        std::function<std::string()> currentUserId);
  // Checks for another player, and subscribes to the storage again if a sign-out has removed the subscription. Call
  // before each read and write.
  void Rearm();
  void InvalidateIfAnotherUserSignedIn();
  void Dispose();

 private:
  OfferStorageOwnerWatch(std::shared_ptr<IStorageService> storage, Handler onInvalidated,
                         std::function<std::string()> currentUserId);
  void HandleCleared(StorageClearReason reason);

  const Handler onInvalidated_;
  const std::function<std::string()> currentUserId_;
  StorageInvalidationSubscription subscription_;
  std::atomic<bool> isDisposed_ = false;
  std::mutex mutex_;
  std::string lastUserId_;  // the last player who was signed in
};

}  // namespace server
