#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// Loads objects: from the device, else from the server if the storage is synchronized, else creates them. Call with the
// lock of StorageService held, on a background thread.
class StorageObjectLoader {
 public:
  using Definition = StorageObjectDefinition;
  explicit StorageObjectLoader(StorageCore& core) : core_(core) {}

  // Returns the live instance. Throws if the device has a file that cannot be read now. A cancelled load creates no
  // live instance.
  base::FreeTask<StorageObjectRef> LoadThroughCacheAsync(Definition definition, base::CancellationToken token);
  // Loads those that the device lacks, with one call of the server. Loads nothing if this call fails.
  base::FreeTask<> LoadMissingAsync(std::vector<Definition> definitions, base::CancellationToken token);
  // Returns the device's copy for a comparison; null if there is none or it cannot be read.
  base::FreeTask<StorageObjectRef> LoadFileAsync(Definition definition, base::CancellationToken token);

  static void RunOnLoaded(IStorageObject& object);
  static StorageObjectRef CreateDefaultObject(StorageType type);
  static StorageObjectRef MaterializeServerRow(StorageType type, const SyncedStorageObject& row);

 private:
  struct Outcome {
    StorageObjectRef object = {};
    int size = 0;  // length of the text that the server sent, in characters; 0 for an object from the device
    bool isDamaged = false, hasFailed = false, hasNoRow = false;
  };
  using Rows = std::shared_ptr<const ServerRows>;  // the server's answer; null if it was not asked yet
  base::FreeTask<StorageObjectRef> LoadNewAsync(Definition definition, Rows rows, base::CancellationToken token);
  base::FreeTask<Outcome> TryFileAsync(Definition definition, base::CancellationToken token);
  base::FreeTask<Outcome> TryServerAsync(Definition definition, Rows rows, base::CancellationToken token);
  base::FreeTask<Rows> ReadRowsAsync(std::vector<std::string> keys, base::CancellationToken token);

  StorageCore& core_;
};

}  // namespace server
