#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// The data on the device belongs to one account, whose id lies beside it. Before another account touches anything, all
// of it is wiped. Called with the storage's lock held, on a background thread, unless it says otherwise.
class StorageOwnershipGuard {
 public:
  struct Events {
    std::function<void()> forgetAccount;  // what was synchronized, decided and is to be told is another account's
    std::function<void(std::vector<StorageType> types)> invalidated;
  };
  StorageOwnershipGuard(StorageCore& core, Events events) : core_(core), events_(std::move(events)) {}

  void EnsureLocalDataOwnedByCurrentUser();
  void ClearPersistentData();  // every live instance is deleted, and every file of one account

  // The mark beside the data. Another user's stays: it goes with his data only.
  std::string ReadStorageOwner();  // empty without one, or when it cannot be read
  void WriteStorageOwner(const std::string& userId);

  // From any thread.
  bool IsInvalidating() const { return wipes_ > 0; }
  void ThrowIfInvalidating() const;
  bool IsVerified(const std::string& userId) const;

 private:
  void SetVerified(const std::string& userId);

  StorageCore& core_;
  const Events events_;
  std::atomic<int> wipes_ = 0;
  mutable std::mutex mutex_;
  std::string verified_;  // whom we have checked in this run
};

}  // namespace server
