#pragma once
#include <set>

#include "server/storage/sync/StorageSyncContentApplier.h"

namespace server {

enum class WriteGuardAnswer { Allowed = 0, Refused = 1, Threw = 2 };

// Asks the game's resolver, checks its answers, and reverses a decision if the game's write guard allows only the
// reverse. Thread-safe.
class StorageConflictDecider {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Decisions = IConflictResolver::Decisions;
  StorageConflictDecider(StorageCore& core, StorageSyncContentApplier& applier) : core_(core), applier_(applier) {}

  // Returns a decision for each conflict. The resolver can read `rows` through its IConflictSnapshot. If the resolver
  // fails, this also fails, unless ConflictInfo::IsAutoResolved is true for all conflicts.
  base::FreeTask<Decisions> DecideAsync(Conflicts conflicts, ServerRows rows, int retryIndex,
                                        base::CancellationToken token);

  std::shared_ptr<IStorageWriteGuard> TryGetWriteGuard();  // null if the game has none
  // Asks whether one copy may replace the other. Always allowed without a write guard.
  WriteGuardAnswer Ask(IStorageObject& incoming, IStorageObject& current, const std::string& key);
  // Whether the write guard allows the server's copy to replace the local one, but not the reverse.
  bool GuardPrefersRemote(IStorageObject& local, IStorageObject& remote, const std::string& key);

  void ResetLogOnce();  // call when the resolver changes

 private:
  using Answers = std::optional<Decisions>;  // empty if no answer was received
  base::FreeTask<Answers> AskResolverAsync(Conflicts conflicts, ServerRows rows, base::CancellationToken token);
  base::FreeTask<Answers> WaitForAnswersAsync(std::shared_ptr<IConflictResolver> resolver, Conflicts conflicts,
                                              std::shared_ptr<IConflictSnapshot> snapshot,
                                              base::CancellationToken token);
  // Returns the local copy, including an unchanged default. Returns null if the file cannot be read, so that other
  // objects can still be decided.
  base::FreeTask<StorageObjectRef> ReadLocalForSnapshotAsync(StorageObjectDefinition definition,
                                                             base::CancellationToken token);
  ConflictDecision Choose(const ConflictInfo& conflict, const Answers& answers);
  void ApplyWriteGuard(const ConflictInfo& conflict, ConflictDecision& decision);
  static void IgnoreMisplacedAborts(const Conflicts& conflicts, Decisions& decisions);
  void Report(const ConflictInfo& conflict, ConflictResolution resolution, int retryIndex) const;
  bool IsNews(const std::string& failure);  // whether the failure was not logged since the last reset

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  std::mutex mutex_;
  std::set<std::string> loggedFailures_;
};

}  // namespace server
