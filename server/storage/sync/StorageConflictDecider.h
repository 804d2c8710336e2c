#pragma once
#include <deque>

#include "server/storage/StorageCore.h"
#include "server/storage/sync/ConflictResolver.h"

namespace server {

enum class WriteGuardAnswer { Allowed = 0, Refused = 1, Threw = 2 };

// Asks the game's resolver, checks what it answers, and tells it later what was done. From any thread.
class StorageConflictDecider {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Decisions = IConflictResolver::Decisions;
  explicit StorageConflictDecider(StorageCore& core) : core_(core) {}

  // One for each of them. Fails when the resolver does and one of them is no automatic one.
  base::SharedTask<Decisions> DecideAsync(Conflicts conflicts, int retryIndex, base::CancellationToken token);
  // May one copy replace the other?
  WriteGuardAnswer Ask(IStorageObject& incoming, IStorageObject& current, const std::string& key) const;

  // The write guard lets the server's copy replace the local one, and not the other way round.
  bool PrefersRemote(IStorageObject& local, IStorageObject& remote, const std::string& key) const;

  // What was carried out waits until the storage is synchronized.
  void Enqueue(Conflicts conflicts, Decisions decisions);
  base::SharedTask<> DrainAsync();
  void Forget();  // the account has gone

 private:
  struct Notice {
    Conflicts conflicts;
    Decisions decisions;
  };
  base::SharedTask<Decisions> AskAsync(Conflicts conflicts, base::CancellationToken token);
  static bool IsUsable(const ConflictInfo& conflict, ConflictDecision& decision);
  void Guard(const ConflictInfo& conflict, ConflictDecision& decision) const;
  void Report(const ConflictInfo& conflict, ConflictResolution resolution, int retryIndex) const;

  StorageCore& core_;
  std::mutex mutex_;
  std::deque<Notice> notices_;
  bool isDraining_ = false;
};

}  // namespace server
