#pragma once
#include "server/storage/sync/FlushOperation.h"
#include "server/storage/sync/StorageSynchronizer.h"

namespace server {

// Uploads the rows that a flush has prepared (FlushAttempt::Rows): all or none. Call with the storage's lock held.
class StorageUpload {
 public:
  using Token = base::CancellationToken;
  StorageUpload(StorageCore& core, StorageSyncContentApplier& applier, StorageSynchronizer& synchronizer)
      : core_(core), applier_(applier), synchronizer_(synchronizer) {}

  // Returns failures as results. Throws only cancellations and ReentrantLockException.
  base::FreeTask<FlushResult> PushAsync(FlushOperationRef operation, Token token);

 private:
  // Objects that were created with default values, because the server could not be reached, may have a row on the
  // server after all. Returns the sequence numbers of these rows by key. An upload would replace them.
  base::FreeTask<std::map<std::string, std::int64_t>> FindUnseenRowsAsync(FlushOperationRef operation, Token token);
  base::FreeTask<PutObjectsAtomicResult> PutObjectsAtomicTrackingTimeoutAsync(FlushOperationRef operation, Token token);
  base::FreeTask<FlushResult> ReadAnswerAsync(PutObjectsAtomicResult answer, FlushOperationRef operation, Token token);
  base::FreeTask<FlushResult> SynchronizeForFlushAsync(FlushOperationRef operation, Token token);
  // Call after a synchronization. Returns true if the server still lacks something that the flush should upload.
  bool HasPendingUploadFor(const FlushOperation& operation) const;
  void NotifyWriteResults(const FlushAttempt& attempt, bool succeeded) const;

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageSynchronizer& synchronizer_;
};

}  // namespace server
