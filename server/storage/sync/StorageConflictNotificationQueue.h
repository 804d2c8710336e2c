#pragma once
#include <atomic>
#include <deque>
#include <functional>
#include <mutex>
#include <set>

#include "base/Errors.h"
#include "server/storage/sync/ConflictResolver.h"

namespace server {

// Tells the game's conflict resolver which resolutions were applied, if the resolver derives from
// IConflictResolutionObserver. Delivers one notification at a time, in order. A notification from a synchronization is
// delivered after that synchronization has succeeded. Thread-safe.
class StorageConflictNotificationQueue {
 public:
  using Conflicts = IConflictResolver::Conflicts;
  using Resolutions = IConflictResolutionObserver::Resolutions;
  // Returns null if the account has changed; the notification is then dropped.
  using CurrentResolver = std::function<std::shared_ptr<IConflictResolver>()>;
  StorageConflictNotificationQueue(const std::atomic<bool>& isSynced, CurrentResolver resolver)
      : isSynced_(isSynced), resolver_(base::Given(std::move(resolver), "resolver")) {}

  std::int64_t BeginSyncAttempt() { return ++lastSyncAttempt_; }
  // `syncAttemptId` is 0 if the conflict was found outside a synchronization. The notification then waits until the
  // storage is synchronized if `requiresSync` is set.
  void Enqueue(Conflicts conflicts, Resolutions resolutions, bool requiresSync, std::int64_t syncAttemptId);
  void CompleteSyncAttempt(std::int64_t syncAttemptId);
  void ClearAttempt(std::int64_t syncAttemptId);  // call when the attempt has failed: drops its notifications
  void Clear();

  bool HasDeliverable();
  base::FreeTask<> TryDrainAsync(base::CancellationToken token = {});  // never fails

 private:
  struct Entry {
    Conflicts conflicts;
    IConflictResolutionObserver::Resolutions resolutions;
    bool requiresSync = false;
    std::int64_t syncAttemptId = 0;
  };
  // Call IsHeadDeliverable and IsAwaited with the lock held.
  bool IsHeadDeliverable() const;
  bool IsAwaited(std::int64_t syncAttemptId) const;
  std::optional<Entry> TryDequeueDeliverable();
  base::FreeTask<> DeliverAsync(Entry entry, base::CancellationToken token);

  const std::atomic<bool>& isSynced_;
  const CurrentResolver resolver_;
  std::mutex mutex_;
  std::deque<Entry> pending_;
  std::set<std::int64_t> completedSyncAttempts_;  // attempts that still have notifications in the queue
  std::atomic<std::int64_t> lastSyncAttempt_ = 0;
  std::atomic<bool> isDraining_ = false;
};

}  // namespace server
