#pragma once
#include "base/SharedSemaphore.h"
#include "server/storage/StorageCore.h"

namespace server {

// Uploads whatever is owed to the server: after a synchronization, and before a logout. Called without the storage's
// lock.
class StoragePendingUploadDrain {
 public:
  using Token = base::CancellationToken;
  StoragePendingUploadDrain(StorageCore& core, IStorageService& storage) : core_(core), storage_(storage) {}

  // One at a time: another one waits, or is left out. Never fails; what was not uploaded stays owed.
  base::SharedTask<> TryDrainPendingUploadsAsync(bool waits, Token token);

 private:
  base::SharedTask<> DrainPendingUploadsAsync(Token token);

  StorageCore& core_;
  IStorageService& storage_;
  base::SharedSemaphore gate_{1};
};

}  // namespace server
