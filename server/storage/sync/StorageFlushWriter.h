#pragma once
#include "server/storage/StorageOwnershipGuard.h"
#include "server/storage/sync/StorageFlushRetry.h"
#include "server/storage/sync/StorageUpload.h"

namespace server {

// Writes objects: first each changed one to its file, then those that the server lacks in one upload. Call with the
// lock of StorageService held, on a background thread.
class StorageFlushWriter {
 public:
  // Called with objects that this flush has written to files only, if a synchronization has ended meanwhile.
  // Uploads them with another flush.
  using UploadLater = std::function<void(std::vector<StorageObjectRef> objects, std::string ownerUserId)>;

  StorageFlushWriter(StorageCore& core, StorageOwnershipGuard& guard, StorageUpload& upload, StorageFlushRetry& retry,
                     UploadLater uploadLater)
      : core_(core), guard_(guard), upload_(upload), retry_(retry), uploadLater_(std::move(uploadLater)) {}

  // Network failures are returned as results, not thrown.
  base::FreeTask<FlushResult> FlushInternalWithResult(FlushOperationRef operation, base::CancellationToken token);

 private:
  base::FreeTask<> TryAsync(FlushOperationRef operation, base::CancellationToken token);
  base::FreeTask<> StageObjectAsync(StorageObjectRef object, FlushOperationRef operation,
                                    base::CancellationToken token);
  base::FreeTask<> SaveAsync(StorageObjectDefinition definition, StorageObjectRef object, FlushOperationRef operation,
                             base::CancellationToken token);
  base::FreeTask<bool> TrySkipUnchangedAsync(std::string key, std::string text, FlushOperationRef operation,
                                             base::CancellationToken token);
  bool ShouldRetryRemoteDespiteLocalSkip(const StorageObjectDefinition& definition, IStorageObject& object,
                                         const FlushOperation& operation);
  void HoldBackHeldKeys(FlushOperation& operation);
  void ClearDirtyForSuccessfulFlush(const FlushOperation& operation);
  void RecordFlushMetrics(const FlushOperation& operation, double seconds);

  StorageCore& core_;
  StorageOwnershipGuard& guard_;
  StorageUpload& upload_;
  StorageFlushRetry& retry_;
  const UploadLater uploadLater_;
  struct {
    int flushes = 0, operationSkips = 0, hashSkips = 0, diskSkips = 0;  // the last three: flushes with a skipped write
    double seconds = 0;
  } metrics_;
};

}  // namespace server
