#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "server/storage/StorageSignals.h"

namespace server {

// Tells a store of the offers when what it holds is no longer the player's: the storage has dropped it, a logout has
// begun, or somebody else has signed in. From any thread.
class OfferStorageOwnerWatch : public std::enable_shared_from_this<OfferStorageOwnerWatch> {
 public:
  using Handler = StorageInvalidationSubscription::Handler;
  static inline const std::vector<StorageType> EveryType = {};

  // `currentUserId` is empty when nobody is signed in, and may be none.
  static std::shared_ptr<OfferStorageOwnerWatch> Create(std::shared_ptr<IStorageService> storage, Handler onInvalidated,
                                                        std::function<std::string()> currentUserId);
  void Rearm();  // before each reading and writing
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
  std::string lastUserId_;  // of those who were signed in
};

}  // namespace server
