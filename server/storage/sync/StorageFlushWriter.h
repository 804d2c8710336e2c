#pragma once
#include "server/storage/StorageOwnershipGuard.h"
#include "server/storage/sync/StorageUpload.h"

namespace server {

// Writes objects: each into its file when it has changed, and then all that the server lacks in one upload. Called with
// the storage's lock held, on a background thread.
class StorageFlushWriter {
 public:
  // Called with what was written while a first synchronization was ending: the server has to get it now.
  using UploadLater = std::function<void(std::vector<StorageObjectRef> objects, std::string ownerUserId)>;

  StorageFlushWriter(StorageCore& core, StorageOwnershipGuard& guard, StorageUpload& upload, UploadLater uploadLater)
      : core_(core), guard_(guard), upload_(upload), uploadLater_(std::move(uploadLater)) {}

  // Failures of the network are results.
  base::SharedTask<FlushResult> FlushAsync(FlushOperationRef operation, base::CancellationToken token);

 private:
  base::SharedTask<> TryAsync(FlushOperationRef operation, base::CancellationToken token);
  base::SharedTask<> StageObjectAsync(StorageObjectRef object, FlushOperationRef operation,
                                      base::CancellationToken token);
  base::SharedTask<> SaveAsync(StorageObjectDefinition definition, StorageObjectRef object, FlushOperationRef operation,
                               base::CancellationToken token);
  base::SharedTask<> WriteAsync(StorageObjectDefinition definition, std::string text, base::CancellationToken token);
  base::SharedTask<bool> IsUnchangedAsync(std::string key, std::string text, base::CancellationToken token);
  bool IsUploadOwed(const StorageObjectDefinition& definition, IStorageObject& object, const FlushOperation& operation);
  void HoldBackHeldKeys(FlushAttempt& attempt);
  void Finish(FlushOperation& operation);
  void RecordFlushMetrics(double seconds);

  StorageCore& core_;
  StorageOwnershipGuard& guard_;
  StorageUpload& upload_;
  const UploadLater uploadLater_;
  struct {
    int flushes = 0, unchanged = 0, unchangedOnDisk = 0;  // objects that were not written
    double seconds = 0;
  } metrics_;
};

}  // namespace server
