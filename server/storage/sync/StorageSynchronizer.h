#pragma once
#include "server/storage/sync/StorageConflictResolution.h"
#include "server/storage/sync/StorageSyncCompletion.h"

namespace server {

// Makes this device the master: the one device of an account that may write. A new master compares all rows on the
// server with the local copies, applies the server's overrides (changes that the server wants in the player's data, see
// OverrideObject), and sends the result. A device that is the master already only compares rows that it may not know,
// and sends rows only if there are overrides. For "held" rows see StorageHeldRows, for the "agreed" version of a row
// StorageAncestorHash. Call with the storage's lock held.
class StorageSynchronizer {
 public:
  using Token = base::CancellationToken;
  StorageSynchronizer(StorageCore& core, StorageSyncContentApplier& applier, StorageConflictResolution& resolution)
      : core_(core), applier_(applier), resolution_(resolution), completion_(core, applier) {}

  // Waits while another device is synchronizing, but fails after `maxSyncWaitRetries` waits. Failures are logged before
  // they are thrown.
  base::FreeTask<> SynchronizeInternalAsync(StorageAccount account, Token token);

 private:
  using Metadata = std::map<std::string, ObjectMetadata>;
  base::FreeTask<> RunAsync(StorageAccount account, Token token);

  // The server's answer once no other device is synchronizing, and how long that took.
  struct Turn {
    SynchronizeResult result;
    int waits = 0, waitedMs = 0;
    std::string waitedFor;  // the installation id of the other device
  };
  base::FreeTask<Turn> WaitForTurnAsync(StorageAccount account, Token token);
  void ReportWaits(const Turn& turn) const;
  base::FreeTask<SynchronizeResult> SynchronizeRpcWithRetryAsync(StorageAccount account, Token token);

  // Whether the phone was restored from a backup: the server has a newer row from this device that the local copy does
  // not know.
  bool IsBehind(const std::string& key, IStorageObject& local, std::int64_t number);
  // Whether there is a local copy that knows the server's row with this number.
  base::FreeTask<bool> HasLocalCopyAsync(StorageObjectDefinition definition, std::int64_t number, Token token);
  // For a device that is already the master: returns rows that the device lacks, and held rows.
  base::FreeTask<ServerRows> FetchMissingRowsAsync(Metadata rows, StorageAccount account, Token token);
  // Returns rows with an override whose local copies have changes. Omits rows that another device has changed.
  base::FreeTask<ServerRows> FetchOverriddenRowsAsync(SynchronizeResult result, ServerRows known,
                                                      StorageAccount account, Token token);
  // Whether the row differs from the agreed version at most by `wish`, the server's override.
  bool HasOnlyWish(IStorageObject& local, const SyncedStorageObject& row, const std::string& wish);
  // Compares rows that the device has never seen, and rows whose number is lower or higher than the known one.
  base::FreeTask<> CompareNumbersAsync(Metadata rows, StorageAccount account, Token token);
  base::FreeTask<> RebuildLostHoldsAsync(StorageAccount account, Token token);
  void ReleaseHeldKeysOutsideScope();  // releases the keys of classes that are no longer registered
  // Compares the held rows again, if this device is already the master. They stay held if the server cannot be asked.
  base::FreeTask<> CompareHeldRowsAsync(StorageAccount account, Token token);
  // Applies the server's overrides to the local copies. `rows` are the rows that were read for these overrides.
  base::FreeTask<> ApplyOverridesAsync(ServerOverrides overrides, ServerRows rows, StorageAccount account, Token token);
  void RecordOverride(const StorageObjectDefinition& definition, const SyncedStorageObject& row,
                      const OverrideObject& over, const StorageAccount& account);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageConflictResolution& resolution_;
  StorageSyncCompletion completion_;
};

}  // namespace server
