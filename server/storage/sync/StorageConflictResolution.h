#pragma once
#include "server/storage/sync/StorageConflictDecider.h"
#include "server/storage/sync/StorageSyncContentApplier.h"

namespace server {

// Sets the server's rows against the copies of this device, key by key: one of them stays, both are merged, or, when
// this build cannot read an old row, both are left alone. Called with the storage's lock held.
class StorageConflictResolution {
 public:
  using Token = base::CancellationToken;
  StorageConflictResolution(StorageCore& core, StorageSyncContentApplier& applier, StorageConflictDecider& decider)
      : core_(core), applier_(applier), decider_(decider) {}

  struct Occasion {
    ConflictSource source = ConflictSource::Sync;
    int retryIndex = 0;
    // A synchronization that ends with sending all that is here. Only then may it go on with a copy that stays as it
    // was, and whose file cannot be written: else the server would never get it.
    bool isAllSent = false;
  };
  // Afterwards all that is left for the server is owed. What was decided is told once the storage is synchronized.
  base::SharedTask<> SettleAsync(ServerRows rows, Occasion occasion, Token token);

  // After the record of held rows was lost: holds all that may have been in it.
  base::SharedTask<> HoldLegacyRowsAsync(ServerRows rows, Token token);

 private:
  // What is known of one key.
  struct Case {
    StorageObjectDefinition definition;
    SyncedStorageObject row;
    StorageObjectRef local = {}, remote = {};  // either may be none
    std::string localHash = {};
    std::string unreadable = {};  // why both copies must be left alone
    StorageConflictClassification classification = StorageConflictClassification::Unknown;
    ConflictDecision decision = ConflictResolution::UseRemote;  // unless something speaks for the local one
  };
  using Cases = std::vector<Case>;
  // Gives the rows of what the player has changed meanwhile. The last merge counts all the same. The resolver may look
  // at all that were read, also at those that are settled.
  base::SharedTask<ServerRows> SettleOnceAsync(ServerRows rows, ServerRows all, Occasion occasion, bool isLastMerge,
                                               Token token);
  // Without those that are settled or held already.
  base::SharedTask<Cases> ExamineAllAsync(ServerRows rows, Occasion occasion, Token token);
  base::SharedTask<std::optional<Case>> ExamineAsync(StorageObjectDefinition definition, SyncedStorageObject row,
                                                     Occasion occasion, Token token);
  static bool IsRowOlder(const Case& one, ConflictSource source);
  void Classify(Case& one, const Occasion& occasion);  // one with both copies
  // Adds it to what the resolver is asked, if it is for him.
  static void Offer(const Case& one, ConflictSource source, IConflictResolver::Conflicts& offered);
  // Gives the rows whose copies the player has changed since they were examined. One that cannot be written does not
  // hold up the others; then it throws at the end.
  base::SharedTask<ServerRows> CarryOutAllAsync(Cases cases, IConflictResolver::Conflicts offered, Occasion occasion,
                                                Token token);
  // These two are false for such a copy. The second one is for a copy that stays, or becomes the merged one.
  base::SharedTask<bool> CarryOutAsync(Case one, Occasion occasion, Token token);
  base::SharedTask<bool> KeepLocalAsync(Case one, Occasion occasion, Token token);
  // Of all that was carried out, what the resolver was asked.
  void Announce(IConflictResolver::Conflicts offered, const IConflictResolutionObserver::Resolutions& carriedOut);
  void Hold(const std::string& key, const std::string& reason);

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  StorageConflictDecider& decider_;
};

}  // namespace server
