#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// Makes sure that the data on the device belongs to the current account. The owner's id is stored beside the data; all
// data is deleted before another account uses the storage. Call with the storage's lock held, on a background thread,
// unless noted otherwise.
class StorageOwnershipGuard {
 public:
  struct Events {
    std::function<void()> forgetAccount;  // drops all state and pending notifications of the previous account
    std::function<void(std::vector<StorageType> types)> invalidated;
  };
  StorageOwnershipGuard(StorageCore& core, Events events) : core_(core), events_(std::move(events)) {}

  void EnsureLocalDataOwnedByCurrentUser();
  // Deletes all live instances and all files. Objects with IsOfAllAccounts keep their files.
  void ClearPersistentData();

  // The owner marker: the id of the account that owns the data on the device. If the marker has the id of another
  // account, WriteStorageOwner only logs a warning. Call ClearPersistentData first, which deletes the marker.
  std::string ReadStorageOwner();  // empty if there is no marker or it cannot be read
  void WriteStorageOwner(const std::string& userId);

  // Thread-safe, also without the storage's lock:
  bool IsInvalidating() const { return wipes_ > 0; }
  void ThrowIfInvalidating() const;
  bool IsVerified(const std::string& userId) const;

 private:
  void SetVerified(const std::string& userId);

  StorageCore& core_;
  const Events events_;
  std::atomic<int> wipes_ = 0;
  mutable std::mutex mutex_;
  std::string verified_;  // the user whose ownership was checked in this run
};

}  // namespace server
