#pragma once
#include "server/storage/sync/StorageConflictDecider.h"
#include "server/storage/sync/StorageSyncContentApplier.h"

namespace server {

// Compares the server's rows with this device's copies, key by key. Either one copy wins, or both are merged. If this
// build cannot read a row, and the device's copy was created without knowing that row, both stay unchanged
// (StorageHeldRows). Call with the storage's lock held.
class StorageConflictResolution {
 public:
  using Token = base::CancellationToken;
  StorageConflictResolution(StorageCore& core, StorageSyncContentApplier& applier, StorageConflictDecider& decider)
      : core_(core), applier_(applier), decider_(decider) {}

  struct Occasion {
    ConflictSource source = ConflictSource::Sync;
    int retryIndex = 0;
    // True if all local copies are uploaded afterwards, as at the end of a synchronization. In this case, a local copy
    // that wins needs only its content in its file: a failure to write its new sequence number is ignored.
    bool isAllSent = false;
  };
  // Resolves all differences. Everything that the server still lacks is marked for upload afterwards. The resolver is
  // notified once the storage is synchronized.
  base::FreeTask<> SettleAsync(ServerRows rows, Occasion occasion, Token token);

  // Call if StorageHeldRows has lost its file: adds all keys again that may have been in the file.
  base::FreeTask<> HoldLegacyRowsAsync(ServerRows rows, Token token);

 private:
  // The state of one key.
  struct Case {
    StorageObjectDefinition definition;
    SyncedStorageObject row;
    StorageObjectRef local = {}, remote = {};  // either may be null
    std::string localHash = {};
    std::string unreadable = {};  // the reason if both copies must be left unchanged
    StorageConflictClassification classification = StorageConflictClassification::Unknown;
    ConflictDecision decision = ConflictResolution::UseRemote;  // the default; other rules may choose the local copy
  };
  using Cases = std::vector<Case>;
  // Returns the rows that need another round because the player has changed their local copies. In the last round
  // merged copies are applied nevertheless. `all` has the rows that the resolver may look at, including resolved ones.
  base::FreeTask<ServerRows> SettleOnceAsync(ServerRows rows, ServerRows all, Occasion occasion, bool isLastMerge,
                                             Token token);
  // Returns the rows for CarryOutAllAsync. All other rows are resolved, held or skipped during this call.
  base::FreeTask<Cases> ExamineAllAsync(ServerRows rows, Occasion occasion, Token token);
  base::FreeTask<std::optional<Case>> ExamineAsync(StorageObjectDefinition definition, SyncedStorageObject row,
                                                   Occasion occasion, Token token);
  static bool IsRowOlder(const Case& one, ConflictSource source);
  void Classify(Case& one, const Occasion& occasion);  // call if both copies exist
  // Adds the case to the resolver's conflicts, if the resolver has to see it.
  static void Offer(const Case& one, ConflictSource source, IConflictResolver::Conflicts& offered);
  // Applies the decisions. Returns the rows that must be examined again because the player has changed their local
  // copies. A file that cannot be written does not stop the others; the failure is thrown at the end.
  base::FreeTask<ServerRows> CarryOutAllAsync(Cases cases, IConflictResolver::Conflicts offered, Occasion occasion,
                                              Token token);
  // CarryOutAsync and KeepLocalAsync return false if they did nothing because the player has changed the copy.
  // KeepLocalAsync keeps the local copy, or replaces its content by the merged one.
  base::FreeTask<bool> CarryOutAsync(Case one, Occasion occasion, Token token);
  base::FreeTask<bool> KeepLocalAsync(Case one, Occasion occasion, Token token);
  // Notifies the resolver of those of its conflicts that were resolved.
  void Announce(IConflictResolver::Conflicts offered, const IConflictResolutionObserver::Resolutions& carriedOut);
  void Hold(const std::string& key, const std::string& reason);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageConflictDecider& decider_;
};

}  // namespace server
