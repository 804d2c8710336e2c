#include "server/storage/StorageTracker.h"

#include "server/core/NakamaAnalyticsTracker.h"

namespace server {

static void Send(const std::string& name, const sdk::Properties& context) {
  NakamaAnalyticsTracker::Send("qb_storage_" + name, context);
}
static std::string Short(const std::string& text) { return KelEventContext::Truncate(text); }

void StorageTracker::ConflictOnWrite(const std::string& key, std::int64_t sent, std::int64_t onServer,
                                     int retryIndex) const {
  Send("conflict_on_write",
       {{"object_key", key}, {"attempt_sequence", sent}, {"server_sequence", onServer}, {"retry_index", retryIndex}});
}
void StorageTracker::ConflictAutoResolved(const std::string& key, const std::string& reason, int retryIndex) const {
  Send("conflict_auto_resolved", {{"object_key", key}, {"reason", Short(reason)}, {"retry_index", retryIndex}});
}
void StorageTracker::AutoResolveOverridden(const std::string& key, const std::string& reason,
                                           const std::string& resolution, int retryIndex) const {
  Send("conflict_auto_overridden",
       {{"object_key", key}, {"resolution", resolution}, {"reason", Short(reason)}, {"retry_index", retryIndex}});
}
void StorageTracker::ConflictResolved(const std::string& key, const std::string& resolution, int retryIndex) const {
  Send("conflict_resolved", {{"object_key", key}, {"resolution", resolution}, {"retry_index", retryIndex}});
}
void StorageTracker::SyncWaitCompleted(int totalRetries, int totalWaitMs) const {
  Send("sync_wait_completed", {{"total_retries", totalRetries}, {"total_wait_ms", totalWaitMs}});
}
void StorageTracker::CriticalError(const std::string& type, const std::string& message, bool isUserDataSafe) const {
  Send("critical_error", {{"error_type", type}, {"error_message", Short(message)}, {"user_data_safe", isUserDataSafe}});
}

void StorageTracker::WriteTimedOut(const std::vector<std::string>& keys, int retryIndex) {
  {
    const std::lock_guard lock(mutex_);
    timedOut_.insert(keys.begin(), keys.end());
  }
  Send("write_timed_out", {{"retry_index", retryIndex}});
}

void StorageTracker::ConflictClassified(const std::string& key, StorageConflictClassification classification,
                                        int retryIndex, bool isOwnLateCommit) {
  {
    const std::lock_guard lock(mutex_);
    if (timedOut_.erase(key) == 0) return;
  }
  const bool isKnown = classification != StorageConflictClassification::Unknown;
  const std::string reason = isOwnLateCommit ? "OwnLateCommit"
                             : isKnown       ? base::NameOf(classification)
                                             : "NoRemoteData";
  Send("conflict_after_write_timeout", {{"object_key", key}, {"classification", reason}, {"retry_index", retryIndex}});
}

void StorageTracker::ClearWriteTimeout(const std::string& key) {
  const std::lock_guard lock(mutex_);
  timedOut_.erase(key);
}
void StorageTracker::ClearWriteTimeouts() {
  const std::lock_guard lock(mutex_);
  timedOut_.clear();
}

}  // namespace server
