#include "server/storage/sync/StorageConflictNotificationQueue.h"

#include <algorithm>

#include "server/storage/CloudStorageLogger.h"

namespace server {
using Lock = std::lock_guard<std::mutex>;
using base::CancellationToken;
using base::FreeTask;
using base::SharedTask;

void StorageConflictNotificationQueue::Enqueue(Conflicts conflicts, Resolutions resolutions, bool requiresSync,
                                               std::int64_t syncAttemptId) {
  const Lock lock(mutex_);
  pending_.push_back({std::move(conflicts), std::move(resolutions), requiresSync, syncAttemptId});
}

bool StorageConflictNotificationQueue::IsAwaited(std::int64_t syncAttemptId) const {
  return std::ranges::find(pending_, syncAttemptId, &Entry::syncAttemptId) != pending_.end();
}

void StorageConflictNotificationQueue::CompleteSyncAttempt(std::int64_t syncAttemptId) {
  const Lock lock(mutex_);
  if (IsAwaited(syncAttemptId)) completedSyncAttempts_.insert(syncAttemptId);
}

void StorageConflictNotificationQueue::ClearAttempt(std::int64_t syncAttemptId) {
  if (syncAttemptId == 0) return;
  const Lock lock(mutex_);
  std::erase_if(pending_, [&](const Entry& entry) { return entry.syncAttemptId == syncAttemptId; });
}

void StorageConflictNotificationQueue::Clear() {
  const Lock lock(mutex_);
  pending_.clear();
  completedSyncAttempts_.clear();
}

bool StorageConflictNotificationQueue::HasDeliverable() {
  const Lock lock(mutex_);
  return IsHeadDeliverable();
}

// A notification that must wait also holds up the ones behind it, to keep the order.
bool StorageConflictNotificationQueue::IsHeadDeliverable() const {
  if (pending_.empty()) return false;
  const Entry& head = pending_.front();
  if (head.syncAttemptId != 0) return completedSyncAttempts_.contains(head.syncAttemptId);
  return !head.requiresSync || isSynced_;
}

std::optional<StorageConflictNotificationQueue::Entry> StorageConflictNotificationQueue::TryDequeueDeliverable() {
  const Lock lock(mutex_);
  if (!IsHeadDeliverable()) return {};
  Entry entry = std::move(pending_.front());
  pending_.pop_front();
  if (!IsAwaited(entry.syncAttemptId)) completedSyncAttempts_.erase(entry.syncAttemptId);
  return entry;
}

FreeTask<> StorageConflictNotificationQueue::TryDrainAsync(CancellationToken token) {
  if (isDraining_.exchange(true)) co_return;
  while (std::optional<Entry> entry = TryDequeueDeliverable()) {
    co_await DeliverAsync(std::move(*entry), token);
  }
  isDraining_ = false;
  // Delivers notifications added while the drain was ending, whose senders have seen it running. `token` belongs to
  // this call only.
  if (HasDeliverable()) co_await TryDrainAsync();
}

FreeTask<> StorageConflictNotificationQueue::DeliverAsync(Entry entry, CancellationToken token) {
  const std::shared_ptr<IConflictResolver> resolver = resolver_();
  if (!resolver) {
    CloudStorageLogger::Service().Debug(
        "Dropped conflict-resolution notification: resolver cache is null (wiped/reset).");
    co_return;
  }
  const auto observer = std::dynamic_pointer_cast<IConflictResolutionObserver>(resolver);
  if (!observer) co_return;
  try {
    const SharedTask<> telling =
        observer->OnConflictResolutionApplied(std::move(entry.conflicts), std::move(entry.resolutions), token);
    if (telling) co_await telling;
  } catch (...) {
    CloudStorageLogger::Service().Exception(std::current_exception(), "IConflictResolutionObserver threw");
  }
}

}  // namespace server
