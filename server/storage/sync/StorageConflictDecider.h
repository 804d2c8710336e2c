#pragma once
#include <set>

#include "server/storage/sync/StorageSyncContentApplier.h"

namespace server {

enum class WriteGuardAnswer { Allowed = 0, Refused = 1, Threw = 2 };

// Asks the game's resolver, checks what it answers, and turns round what its write guard refuses. From any thread.
class StorageConflictDecider {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Decisions = IConflictResolver::Decisions;
  StorageConflictDecider(StorageCore& core, StorageSyncContentApplier& applier) : core_(core), applier_(applier) {}

  // One for each of them; the rows are for a resolver that wants to see more. Fails when the resolver does and one of
  // them is no automatic one.
  base::SharedTask<Decisions> DecideAsync(Conflicts conflicts, ServerRows rows, int retryIndex,
                                          base::CancellationToken token);

  std::shared_ptr<IStorageWriteGuard> TryGetWriteGuard();  // none when the game has none
  // May one copy replace the other? Always, when the game has no write guard.
  WriteGuardAnswer Ask(IStorageObject& incoming, IStorageObject& current, const std::string& key);
  // The write guard lets the server's copy replace the local one, and not the other way round.
  bool GuardPrefersRemote(IStorageObject& local, IStorageObject& remote, const std::string& key);

  void ResetLogOnce();  // the resolver is another one from now on

 private:
  using Answers = std::optional<Decisions>;  // none when there was nobody to answer
  base::SharedTask<Answers> AskResolverAsync(Conflicts conflicts, ServerRows rows, base::CancellationToken token);
  base::SharedTask<Answers> WaitForAnswersAsync(std::shared_ptr<IConflictResolver> resolver, Conflicts conflicts,
                                                std::shared_ptr<IConflictSnapshot> snapshot,
                                                base::CancellationToken token);
  // Also a default that is still as it began. None when the file cannot be read: the other objects can be decided.
  base::SharedTask<StorageObjectRef> ReadLocalForSnapshotAsync(StorageObjectDefinition definition,
                                                               base::CancellationToken token);
  ConflictDecision Choose(const ConflictInfo& conflict, const Answers& answers);
  void ApplyWriteGuard(const ConflictInfo& conflict, ConflictDecision& decision);
  static void IgnoreMisplacedAborts(const Conflicts& conflicts, Decisions& decisions);
  void Report(const ConflictInfo& conflict, ConflictResolution resolution, int retryIndex) const;
  bool IsNews(const std::string& failure);  // since the reset

  StorageCore& core_;
  StorageSyncContentApplier& applier_;
  std::mutex mutex_;
  std::set<std::string> loggedFailures_;
};

}  // namespace server
