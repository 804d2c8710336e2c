#pragma once
#include "base/SharedSemaphore.h"
#include "server/storage/StorageCore.h"

namespace server {

// Uploads whatever is owed to the server: after a synchronization, then also what the game has changed and not saved
// yet, and before a logout. Called without the storage's lock.
class StoragePendingUploadDrain {
 public:
  using Token = base::CancellationToken;
  StoragePendingUploadDrain(StorageCore& core, IStorageService& storage) : core_(core), storage_(storage) {}

  // One at a time: another one waits, until the token ends that, or is left out. What was not uploaded stays owed; a
  // failure is in the log alone.
  base::SharedTask<> TryDrainPendingUploadsAsync(bool waits, Token token);

 private:
  std::set<std::string> CollectPendingUploadKeys(bool ledgerOnly) const;
  base::SharedTask<> DrainPendingUploadsAsync(bool ledgerOnly, Token token);

  StorageCore& core_;
  IStorageService& storage_;
  base::SharedSemaphore gate_{1};
};

}  // namespace server
