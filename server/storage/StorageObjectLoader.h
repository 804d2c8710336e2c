#pragma once
#include "server/storage/StorageCore.h"

namespace server {

// Gets objects: from the device, else from the server, else new ones. Called with the storage's lock held, on a
// background thread.
class StorageObjectLoader {
 public:
  using Definition = StorageObjectDefinition;
  explicit StorageObjectLoader(StorageCore& core) : core_(core) {}

  // The live instance. Throws when the device has a file that cannot be read now; a cancelled load leaves nothing.
  base::SharedTask<StorageObjectRef> LoadThroughCacheAsync(Definition definition, base::CancellationToken token);
  // What the device has, to compare it; none when it has none, or it cannot be read.
  base::SharedTask<StorageObjectRef> LoadFileAsync(Definition definition, base::CancellationToken token);

  static void RunOnLoaded(IStorageObject& object);
  static StorageObjectRef CreateDefaultObject(StorageType type);
  static StorageObjectRef MaterializeServerRow(StorageType type, const SyncedStorageObject& row);

 private:
  struct Outcome {
    StorageObjectRef object = {};
    int size = 0;  // of the row's text, in characters
    bool isDamaged = false, hasFailed = false, hasNoRow = false;
  };
  base::SharedTask<StorageObjectRef> LoadNewAsync(Definition definition, base::CancellationToken token);
  base::SharedTask<Outcome> TryFileAsync(Definition definition, base::CancellationToken token);
  base::SharedTask<Outcome> TryServerAsync(Definition definition, base::CancellationToken token);

  StorageCore& core_;
};

}  // namespace server
