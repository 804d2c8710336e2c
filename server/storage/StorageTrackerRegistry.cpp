#include "server/storage/StorageTrackerRegistry.h"

#include "base/Errors.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/storage/CloudStorageLogger.h"

namespace server {
using Lock = std::lock_guard<std::mutex>;

// ---- the registry ----

void StorageTrackerRegistry::Register(std::shared_ptr<IStorageEventTracker> tracker) {
  if (!tracker) throw base::ArgumentNullError("tracker");
  const Lock lock(mutex_);
  trackers_.push_back(std::move(tracker));
}

template <class Method>
struct FaceOf;
template <class Face, class... Values>
struct FaceOf<void (Face::*)(Values...)> {
  using Type = Face;
};

// Calls the method of all trackers that have it.
template <auto method, class... Values>
void StorageTrackerRegistry::Visit(const char* name, const Values&... values) const {
  std::vector<std::shared_ptr<IStorageEventTracker>> trackers;
  {
    const Lock lock(mutex_);
    trackers = trackers_;
  }
  for (const auto& tracker : trackers) {
    auto* const face = dynamic_cast<typename FaceOf<decltype(method)>::Type*>(tracker.get());
    if (!face) continue;
    try {
      (face->*method)(values...);
    } catch (...) {
      CloudStorageLogger::Service().Exception(std::current_exception(),
                                              "StorageEventTracker failed on " + std::string(name));
    }
  }
}

void StorageTrackerRegistry::NotifyReadResult(const std::string& objectType, int durationMs, int sizeBytes,
                                              bool notFound, bool success) const {
  Visit<&IStorageEventTracker::TrackReadResult>("TrackReadResult", objectType, durationMs, sizeBytes, notFound,
                                                success);
}
void StorageTrackerRegistry::NotifyWriteResult(const std::string& objectType, int durationMs, int sizeBytes,
                                               bool success) const {
  Visit<&IStorageEventTracker::TrackWriteResult>("TrackWriteResult", objectType, durationMs, sizeBytes, success);
}
void StorageTrackerRegistry::NotifyConflictOnWrite(const std::string& objectType, std::int64_t attemptSequence,
                                                   std::int64_t serverSequence, int retryIndex) const {
  Visit<&IStorageEventTracker::TrackConflictOnWrite>("TrackConflictOnWrite", objectType, attemptSequence,
                                                     serverSequence, retryIndex);
}
void StorageTrackerRegistry::NotifyCriticalError(const std::string& errorType, const std::string& errorMessage,
                                                 const std::string& stackTrace, bool userDataSafe) const {
  Visit<&IStorageEventTracker::TrackCriticalError>("TrackCriticalError", errorType, errorMessage, stackTrace,
                                                   userDataSafe);
}
void StorageTrackerRegistry::NotifySyncWaitCompleted(const std::string& syncingInstallationId, int totalRetries,
                                                     int totalWaitMs) const {
  Visit<&IStorageEventTracker::TrackSyncWaitCompleted>("TrackSyncWaitCompleted", syncingInstallationId, totalRetries,
                                                       totalWaitMs);
}
void StorageTrackerRegistry::NotifyConflictAutoResolved(const std::string& objectType, const std::string& reason,
                                                        int retryIndex) const {
  Visit<&IStorageConflictEventTracker::TrackConflictAutoResolved>("TrackConflictAutoResolved", objectType, reason,
                                                                  retryIndex);
}
void StorageTrackerRegistry::NotifyConflictResolved(const std::string& objectType, ConflictResolution resolution,
                                                    int retryIndex) const {
  Visit<&IStorageConflictEventTracker::TrackConflictResolved>("TrackConflictResolved", objectType, resolution,
                                                              retryIndex);
}
void StorageTrackerRegistry::NotifyAutoResolveOverridden(const std::string& objectType, const std::string& reason,
                                                         ConflictResolution resolution, int retryIndex) const {
  Visit<&IStorageAutoResolveEventTracker::TrackAutoResolveOverridden>("TrackAutoResolveOverridden", objectType, reason,
                                                                      resolution, retryIndex);
}

void StorageTrackerRegistry::NotifyWriteTimedOut(const std::vector<std::string>& objectTypes, int retryIndex) {
  {
    const Lock lock(mutex_);
    keysWithTimedOutWrite_.insert(objectTypes.begin(), objectTypes.end());
  }
  Visit<&IStorageWriteTimeoutEventTracker::TrackWriteTimedOut>("TrackWriteTimedOut", retryIndex);
}

void StorageTrackerRegistry::NotifyConflictClassified(const std::string& objectType,
                                                      StorageConflictClassification classification, int retryIndex,
                                                      bool ownLateCommit) {
  {
    const Lock lock(mutex_);
    if (keysWithTimedOutWrite_.erase(objectType) == 0) return;
  }
  const bool isKnown = classification != StorageConflictClassification::Unknown;
  const std::string reason = ownLateCommit ? "OwnLateCommit" : isKnown ? base::NameOf(classification) : "NoRemoteData";
  Visit<&IStorageWriteTimeoutEventTracker::TrackConflictAfterWriteTimeout>("TrackConflictAfterWriteTimeout", objectType,
                                                                           reason, retryIndex);
}

void StorageTrackerRegistry::ClearWriteTimeout(const std::string& objectType) {
  const Lock lock(mutex_);
  keysWithTimedOutWrite_.erase(objectType);
}
void StorageTrackerRegistry::ClearWriteTimeouts() {
  const Lock lock(mutex_);
  keysWithTimedOutWrite_.clear();
}

// ---- analytics ----

static std::string Short(const std::string& text) { return KelEventContext::Truncate(text); }

void StorageKelEventTracker::TrackConflictOnWrite(const std::string& objectType, std::int64_t attemptSequence,
                                                  std::int64_t serverSequence, int retryIndex) {
  NakamaAnalyticsTracker::Send("qb_storage_conflict_on_write", {{"object_key", objectType},
                                                                {"attempt_sequence", attemptSequence},
                                                                {"server_sequence", serverSequence},
                                                                {"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackConflictAutoResolved(const std::string& objectType, const std::string& reason,
                                                       int retryIndex) {
  NakamaAnalyticsTracker::Send("qb_storage_conflict_auto_resolved",
                               {{"object_key", objectType}, {"reason", Short(reason)}, {"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackAutoResolveOverridden(const std::string& objectType, const std::string& reason,
                                                        ConflictResolution resolution, int retryIndex) {
  NakamaAnalyticsTracker::Send("qb_storage_conflict_auto_overridden", {{"object_key", objectType},
                                                                       {"resolution", base::NameOf(resolution)},
                                                                       {"reason", Short(reason)},
                                                                       {"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackConflictResolved(const std::string& objectType, ConflictResolution resolution,
                                                   int retryIndex) {
  NakamaAnalyticsTracker::Send(
      "qb_storage_conflict_resolved",
      {{"object_key", objectType}, {"resolution", base::NameOf(resolution)}, {"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackWriteTimedOut(int retryIndex) {
  NakamaAnalyticsTracker::Send("qb_storage_write_timed_out", {{"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackConflictAfterWriteTimeout(const std::string& objectType,
                                                            const std::string& classification, int retryIndex) {
  NakamaAnalyticsTracker::Send(
      "qb_storage_conflict_after_write_timeout",
      {{"object_key", objectType}, {"classification", classification}, {"retry_index", retryIndex}});
}
void StorageKelEventTracker::TrackSyncWaitCompleted(const std::string&, int totalRetries, int totalWaitMs) {
  NakamaAnalyticsTracker::Send("qb_storage_sync_wait_completed",
                               {{"total_retries", totalRetries}, {"total_wait_ms", totalWaitMs}});
}
void StorageKelEventTracker::TrackCriticalError(const std::string& errorType, const std::string& errorMessage,
                                                const std::string&, bool userDataSafe) {
  NakamaAnalyticsTracker::Send(
      "qb_storage_critical_error",
      {{"error_type", errorType}, {"error_message", Short(errorMessage)}, {"user_data_safe", userDataSafe}});
}

}  // namespace server
