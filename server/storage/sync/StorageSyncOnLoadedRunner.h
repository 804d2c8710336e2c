#pragma once
#include "base/Monitor.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// What became of a row that the server has sent.
struct SyncOnLoadedResult {
  StorageObjectRef Row;
  bool Migrated = false;  // it is no longer what the server has
};

// Lets a class bring a row up to date that the server has sent, in its OnLoaded. One at a time.
class StorageSyncOnLoadedRunner {
 public:
  // Only when the row is news: `before` is the hash of what the device had, empty for nothing. When OnLoaded throws,
  // the row is as received.
  SyncOnLoadedResult Run(const std::string& before, StorageObjectRef row, const std::string& key);

 private:
  base::Monitor gate_;  // OnLoaded may log, and whoever hears that may come back
};

}  // namespace server
