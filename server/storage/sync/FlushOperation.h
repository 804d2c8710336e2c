#pragma once
#include "base/Time.h"
#include "sdk/core/BackOff.h"
#include "server/storage/StorageCore.h"
#include "server/storage/sync/StorageFlushOutcomes.h"

namespace server {

// One try: the objects as they were staged.
struct FlushAttempt {
  bool WasSynced = false;
  bool DidWriteLocally = false;
  std::vector<SyncedStorageObject> Rows = {};  // to be uploaded; each key once
  double StartedAt = base::Uptime();

  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    for (const SyncedStorageObject& row : Rows) keys.push_back(row.Key);
    return keys;
  }
};

// One flush, from its request to its end.
struct FlushOperation {
  std::vector<StorageObjectRef> Objects;                    // without those that could not be written
  StorageDirtyTracker::Versions DirtyVersionsAtStart = {};  // a mark set since then stays
  std::string OwnerUserId = {};  // who was signed in, if anybody; nothing is written for another one
  int AdoptionsAtStart = 0;      // when it was wanted: a later one has replaced what was to be saved

  StorageAccount Account = {};
  std::optional<sdk::BackOff> BackOff = {};
  std::optional<StorageFlushOutcomes> Outcomes = {};
  FlushAttempt Attempt = {};        // the current one
  FlushResult Result = {};          // of it
  std::exception_ptr Unsaved = {};  // of the first object whose file could not be written
  int Conflicts = 0;
  bool HasSynchronized = false, MustStageAgain = false;
  std::vector<StorageObjectRef> OwedWhileUnsynced = {};  // written before the first synchronization had ended
  std::set<std::string> Known = {};                      // the keys whose files it has written or compared
  std::set<std::string> Refused = {};                    // and those that the server wants with another number
  bool HasSkippedByOperation = false, HasSkippedByHash = false, HasSkippedByDisk = false;
};
using FlushOperationRef = std::shared_ptr<FlushOperation>;

}  // namespace server
