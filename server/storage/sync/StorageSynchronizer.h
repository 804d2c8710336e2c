#pragma once
#include "server/storage/sync/StorageConflictResolution.h"

namespace server {

// Several devices share an account, and one at a time may write. This makes it ours: compares all that the server has
// with what is here, carries out what the server wants changed, and tells the server the result. Called with the
// storage's lock held.
class StorageSynchronizer {
 public:
  using Token = base::CancellationToken;
  StorageSynchronizer(StorageCore& core, StorageSyncContentApplier& applier, StorageConflictResolution& resolution)
      : core_(core), applier_(applier), resolution_(resolution) {}

  // Waits for another device that is doing the same. A failure has been logged.
  base::SharedTask<> SynchronizeInternalAsync(StorageAccount account, Token token);

 private:
  using Metadata = std::map<std::string, ObjectMetadata>;
  base::SharedTask<> RunAsync(StorageAccount account, Token token);

  // What the server answers once no other device is at it, and how long that took.
  struct Turn {
    SynchronizeResult result;
    int waits = 0, waitedMs = 0;
    std::string waitedFor;  // the installation of that device
  };
  base::SharedTask<Turn> WaitForTurnAsync(StorageAccount account, Token token);
  void ReportWaits(const Turn& turn) const;
  base::SharedTask<SynchronizeResult> SynchronizeRpcWithRetryAsync(StorageAccount account, Token token);

  // None also when the file cannot be read now: the server then gets its own row back.
  base::SharedTask<StorageObjectRef> FindLocalAsync(StorageObjectDefinition definition, Token token);

  base::SharedTask<ServerRows> FetchServerRowsAsync(std::vector<std::string> keys, StorageAccount account, Token token);

  // Whether the phone came back from a backup: this device wrote the row of this number, and does not know it.
  bool IsBehind(const std::string& key, IStorageObject& local, std::int64_t number);
  // One that knows the server, and its row of this number.
  base::SharedTask<bool> HasLocalCopyAsync(StorageObjectDefinition definition, std::int64_t number, Token token);
  // As the master already: what the server has and this device lacks, and the rows that are held.
  base::SharedTask<ServerRows> FetchMissingRowsAsync(Metadata rows, StorageAccount account, Token token);
  // Those that the server wants changed, where this device has changes, too; none that another one has changed.
  base::SharedTask<ServerRows> FetchOverriddenRowsAsync(SynchronizeResult result, ServerRows known,
                                                        StorageAccount account, Token token);
  // Whether another device has carried out the server's wish, and changed nothing else.
  bool HasOnlyWish(IStorageObject& local, const SyncedStorageObject& row, const std::string& wish);
  // Those that this device has never seen, and those that are older or newer than what it knows of them.
  base::SharedTask<> CompareNumbersAsync(Metadata rows, StorageAccount account, Token token);
  base::SharedTask<> RebuildLostHoldsAsync(StorageAccount account, Token token);
  void ReleaseHeldKeysOutsideScope();  // of classes that are not registered any more
  // As the master already. When the server cannot be asked, they stay held.
  base::SharedTask<> CompareHeldRowsAsync(StorageAccount account, Token token);
  // The rows are those that the server wants changed, as far as they are known.
  base::SharedTask<> ApplyOverridesAsync(ServerOverrides overrides, ServerRows rows, StorageAccount account,
                                         Token token);
  void RecordOverride(const StorageObjectDefinition& definition, const SyncedStorageObject& row,
                      const OverrideObject& over, const StorageAccount& account);

  // What this device sends in the end.
  struct OwnRows {
    std::vector<SyncedStorageObject> rows;
    StorageEarlySaves::Objects live;  // the objects of the game among them
    std::vector<std::string> unread;  // keys of which only the server's row can be sent
  };
  base::SharedTask<OwnRows> PrepareOwnRowsAsync(ServerRows serverRows, Token token);
  std::int64_t NextNumber(const StorageObjectDefinition& definition, std::int64_t known, const ServerRows& serverRows);
  // The server's other rows, with those of the unread keys: they go back as they came.
  base::SharedTask<std::vector<SyncedStorageObject>> ReturnedRowsAsync(ServerRows others,
                                                                       std::vector<std::string> unread,
                                                                       StorageAccount account, Token token);
  base::SharedTask<> CompleteSynchronizationAsync(ServerOverrides overrides, ServerRows serverRows,
                                                  StorageAccount account, Token token);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageConflictResolution& resolution_;
};

}  // namespace server
