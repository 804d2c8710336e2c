#pragma once
#include "base/Monitor.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// The result of OnLoaded for a row from the server.
struct SyncOnLoadedResult {
  StorageObjectRef Row;
  bool Migrated = false;  // whether OnLoaded has changed the content
};

// Calls OnLoaded for rows from the server, so that classes can update data of earlier builds. Runs one at a time.
class StorageSyncOnLoadedRunner {
 public:
  // Calls OnLoaded only for new content: `before` is the hash of the device's copy, or empty. If OnLoaded throws, the
  // row is returned unchanged.
  SyncOnLoadedResult Run(const std::string& before, StorageObjectRef row, const std::string& key);

 private:
  base::Monitor gate_;  // reentrant, since OnLoaded may log, and a subscriber of the log may call this class
};

}  // namespace server
