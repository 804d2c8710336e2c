#pragma once
#include "server/storage/sync/FlushOperation.h"
#include "server/storage/sync/StorageSynchronizer.h"

namespace server {

// Brings what a flush has staged to the server, all rows or none. Called with the storage's lock held.
class StorageUpload {
 public:
  using Token = base::CancellationToken;
  StorageUpload(StorageCore& core, StorageSyncContentApplier& applier, StorageSynchronizer& synchronizer)
      : core_(core), applier_(applier), synchronizer_(synchronizer) {}

  // Failures of the network are results.
  base::SharedTask<FlushResult> PushAsync(FlushOperationRef operation, Token token);

 private:
  // What the server has of objects that began anew because it could not be asked: their numbers there, by key.
  base::SharedTask<std::map<std::string, std::int64_t>> FindUnseenRowsAsync(FlushOperationRef operation, Token token);
  base::SharedTask<PutObjectsAtomicResult> PutObjectsAtomicTrackingTimeoutAsync(FlushOperationRef operation,
                                                                                Token token);
  base::SharedTask<FlushResult> ReadAnswerAsync(PutObjectsAtomicResult answer, FlushOperationRef operation,
                                                Token token);
  base::SharedTask<FlushResult> SynchronizeForFlushAsync(FlushOperationRef operation, Token token);
  // After a synchronization: whether the server lacks something that the flush was asked to bring there.
  bool HasPendingUploadFor(const FlushOperation& operation) const;
  void NotifyWriteResults(const FlushAttempt& attempt, bool succeeded) const;

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageSynchronizer& synchronizer_;
};

}  // namespace server
