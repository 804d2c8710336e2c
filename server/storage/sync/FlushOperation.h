#pragma once
#include "base/Time.h"
#include "sdk/core/BackOff.h"
#include "server/storage/StorageCore.h"
#include "server/storage/sync/StorageFlushOutcomes.h"

namespace server {

// One attempt to write and upload the objects.
struct FlushAttempt {
  bool WasSynced = false;
  bool DidWriteLocally = false;
  std::vector<SyncedStorageObject> Rows = {};  // rows to upload, one for each key
  double StartedAt = base::Uptime();

  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    for (const SyncedStorageObject& row : Rows) keys.push_back(row.Key);
    return keys;
  }
};

// A flush from its request to its end.
struct FlushOperation {
  // Objects to save; an attempt removes those that it could not write.
  std::vector<StorageObjectRef> Objects;
  StorageDirtyTracker::Versions DirtyVersionsAtStart = {};  // objects that are marked as dirty later stay dirty
  // The signed-in user at the request, or empty; nothing is written if another user signs in.
  std::string OwnerUserId = {};
  // StorageCore::adoptions at the request. An object that has received the server's content since, and has not changed
  // after that, need not be saved.
  int AdoptionsAtStart = 0;

  StorageAccount Account = {};
  std::optional<sdk::BackOff> BackOff = {};
  std::optional<StorageFlushOutcomes> Outcomes = {};
  FlushAttempt Attempt = {};
  FlushResult Result = {};          // of the current attempt
  std::exception_ptr Unsaved = {};  // the failure of the first object whose file could not be written
  int Conflicts = 0;
  bool HasSynchronized = false, MustStageAgain = false;
  std::vector<StorageObjectRef> OwedWhileUnsynced = {};  // objects written before the first synchronization had ended
  std::set<std::string> Known = {};                      // keys whose files this flush has written or found unchanged
  std::set<std::string> Refused = {};                    // keys for which the server expects another sequence number
  bool HasSkippedByOperation = false, HasSkippedByHash = false, HasSkippedByDisk = false;
};
using FlushOperationRef = std::shared_ptr<FlushOperation>;

}  // namespace server
