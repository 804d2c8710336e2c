#pragma once
#include "server/storage/sync/FlushOperation.h"
#include "server/storage/sync/StorageSynchronizer.h"

namespace server {

// Brings what a flush has staged to the server, all rows or none, and knows whether another try may help. Called with
// the storage's lock held.
class StorageUpload {
 public:
  using Token = base::CancellationToken;
  StorageUpload(StorageCore& core, StorageSyncContentApplier& applier, StorageConflictResolution& resolution,
                StorageSynchronizer& synchronizer)
      : core_(core), applier_(applier), resolution_(resolution), synchronizer_(synchronizer) {}

  base::SharedTask<FlushResult> PushAsync(FlushOperationRef operation, Token token);

  // After a result that is no success: waits, or settles the conflict. Then the objects are to be staged again. False:
  // the result stands.
  base::SharedTask<bool> RetryAsync(FlushOperationRef operation, Token token);

 private:
  base::SharedTask<FlushResult> SynchronizeFirstAsync(FlushOperationRef operation, Token token);
  base::SharedTask<bool> PauseAsync(FlushOperationRef operation, Token token);
  base::SharedTask<bool> SettleConflictAsync(FlushOperationRef operation, Token token);
  static FlushResult Failed(std::string message, std::exception_ptr error = nullptr);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageConflictResolution& resolution_;
  StorageSynchronizer& synchronizer_;
};

}  // namespace server
