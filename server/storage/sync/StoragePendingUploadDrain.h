#pragma once
#include "base/SharedSemaphore.h"
#include "server/storage/StorageCore.h"

namespace server {

// Uploads everything that was saved on the device, but not uploaded yet. Runs before a logout and after a
// synchronization. After a synchronization, it also saves and uploads changes that exist only in memory. Call without
// the storage's lock.
class StoragePendingUploadDrain {
 public:
  using Token = base::CancellationToken;
  StoragePendingUploadDrain(StorageCore& core, IStorageService& storage) : core_(core), storage_(storage) {}

  // Runs one at a time. Set `waits` before a logout: the call then waits if another one is running, and leaves out
  // changes that exist only in memory. Without it, the call returns if another one is running. Objects that could not
  // be uploaded stay marked; failures are only logged.
  base::FreeTask<> TryDrainPendingUploadsAsync(bool waits, Token token);

 private:
  std::set<std::string> CollectPendingUploadKeys(bool ledgerOnly) const;
  base::FreeTask<> DrainPendingUploadsAsync(bool ledgerOnly, Token token);

  StorageCore& core_;
  IStorageService& storage_;
  base::SharedSemaphore gate_{1};
};

}  // namespace server
