#pragma once
#include "server/storage/sync/StorageSyncContentApplier.h"

namespace server {

// The last step of a synchronization: the server replaces all rows of the account by those that the device sends, and
// deletes the others.
class StorageSyncCompletion {
 public:
  using Token = base::CancellationToken;
  StorageSyncCompletion(StorageCore& core, StorageSyncContentApplier& applier) : core_(core), applier_(applier) {}

  // Sends the device's copies, and confirms the overrides. Also sends back, unchanged, the server's rows that the
  // device has no copy of or may not replace. `serverRows` are the rows that were read in this synchronization. Call
  // with the storage's lock held.
  base::FreeTask<> CompleteSynchronizationAsync(ServerOverrides overrides, ServerRows serverRows,
                                                StorageAccount account, Token token);

 private:
  // Returns null if there is no copy or the file cannot be read now; the server's own row is sent back then.
  base::FreeTask<StorageObjectRef> FindToSendAsync(StorageObjectDefinition definition, Token token);

  // The rows that this device sends.
  struct OwnRows {
    std::vector<SyncedStorageObject> rows;
    StorageEarlySaves::Objects live;  // the live objects among them
    std::vector<std::string> unread;  // keys for which only the server's row can be sent
  };
  base::FreeTask<OwnRows> PrepareOwnRowsAsync(ServerRows serverRows, Token token);
  std::int64_t NextNumber(const StorageObjectDefinition& definition, std::int64_t known, const ServerRows& serverRows);
  // Returns the server's remaining rows and those of the unread keys, to be sent back unchanged.
  base::FreeTask<std::vector<SyncedStorageObject>> ReturnedRowsAsync(ServerRows others, std::vector<std::string> unread,
                                                                     StorageAccount account, Token token);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
};

}  // namespace server
