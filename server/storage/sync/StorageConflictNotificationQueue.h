#pragma once
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <set>

#include "base/Errors.h"
#include "server/storage/sync/ConflictResolver.h"

namespace server {

// Tells the game's resolver what was decided, when it derives from IConflictResolutionObserver: in order, one notice at
// a time, and only once the storage is in a state that lasts. What a synchronization has decided waits for its success.
// From any thread.
class StorageConflictNotificationQueue {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Resolutions = IConflictResolutionObserver::Resolutions;
  using CurrentResolver = std::function<std::shared_ptr<IConflictResolver>()>;  // may answer none: the account has gone
  StorageConflictNotificationQueue(const std::atomic<bool>& isSynced, CurrentResolver resolver)
      : isSynced_(isSynced), resolver_(base::Given(std::move(resolver), "resolver")) {}

  std::int64_t BeginSyncAttempt() { return ++lastSyncAttempt_; }
  // The attempt is 0 outside synchronizations; such a notice may have to wait for one.
  void Enqueue(Conflicts conflicts, Resolutions resolutions, bool requiresSync, std::int64_t syncAttemptId);
  void CompleteSyncAttempt(std::int64_t syncAttemptId);
  void ClearAttempt(std::int64_t syncAttemptId);  // it has failed: nobody hears of it
  void Clear();

  bool HasDeliverable();
  base::SharedTask<> TryDrainAsync(base::CancellationToken token = {});  // never fails

 private:
  struct Entry {
    Conflicts conflicts;
    IConflictResolutionObserver::Resolutions resolutions;
    bool requiresSync = false;
    std::int64_t syncAttemptId = 0;
  };
  bool IsHeadDeliverable() const;  // these with the lock held
  bool IsAwaited(std::int64_t syncAttemptId) const;
  std::optional<Entry> TryDequeueDeliverable();
  base::SharedTask<> DeliverAsync(Entry entry, base::CancellationToken token);

  const std::atomic<bool>& isSynced_;
  const CurrentResolver resolver_;
  std::mutex mutex_;
  std::deque<Entry> pending_;
  std::set<std::int64_t> completedSyncAttempts_;  // that have notices waiting
  std::atomic<std::int64_t> lastSyncAttempt_ = 0;
  std::atomic<bool> isDraining_ = false;
};

}  // namespace server
