#pragma once
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "server/storage/IStorageEventTracker.h"
#include "server/storage/StorageAncestorHash.h"

namespace server {

// Registered in the service registry while the storage runs.
class IStorageTrackerRegistry {
 public:
  virtual ~IStorageTrackerRegistry() = default;
  virtual void Register(std::shared_ptr<IStorageEventTracker> tracker) = 0;
};

// Notifies all trackers of events of the player's data. Exceptions of trackers are logged. Thread-safe.
class StorageTrackerRegistry : public IStorageTrackerRegistry {
 public:
  void Register(std::shared_ptr<IStorageEventTracker> tracker) override;

  void NotifyReadResult(const std::string& objectType, int durationMs, int sizeBytes, bool notFound,
                        bool success) const;
  void NotifyWriteResult(const std::string& objectType, int durationMs, int sizeBytes, bool success) const;
  void NotifyConflictOnWrite(const std::string& objectType, std::int64_t attemptSequence, std::int64_t serverSequence,
                             int retryIndex) const;
  void NotifyCriticalError(const std::string& errorType, const std::string& errorMessage, const std::string& stackTrace,
                           bool userDataSafe) const;
  void NotifySyncWaitCompleted(const std::string& syncingInstallationId, int totalRetries, int totalWaitMs) const;
  void NotifyConflictAutoResolved(const std::string& objectType, const std::string& reason, int retryIndex) const;
  void NotifyConflictResolved(const std::string& objectType, ConflictResolution resolution, int retryIndex) const;
  void NotifyAutoResolveOverridden(const std::string& objectType, const std::string& reason,
                                   ConflictResolution resolution, int retryIndex) const;

  // Call NotifyWriteTimedOut if the server has not answered a write. The next conflict of the same object is then also
  // reported with TrackConflictAfterWriteTimeout.
  void NotifyWriteTimedOut(const std::vector<std::string>& objectTypes, int retryIndex);
  void NotifyConflictClassified(const std::string& objectType, StorageConflictClassification classification,
                                int retryIndex, bool ownLateCommit);
  void ClearWriteTimeout(const std::string& objectType);
  void ClearWriteTimeouts();

 private:
  template <auto method, class... Values>
  void Visit(const char* name, const Values&... values) const;

  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<IStorageEventTracker>> trackers_;
  std::set<std::string> keysWithTimedOutWrite_;
};

// Sends the events to analytics: "qb_storage_conflict_on_write" and so on. Does not send the results of reads and
// writes.
class StorageKelEventTracker : public IStorageEventTracker,
                               public IStorageConflictEventTracker,
                               public IStorageAutoResolveEventTracker,
                               public IStorageWriteTimeoutEventTracker {
 public:
  void TrackReadResult(const std::string&, int, int, bool, bool) override {}
  void TrackWriteResult(const std::string&, int, int, bool) override {}
  void TrackConflictOnWrite(const std::string& objectType, std::int64_t attemptSequence, std::int64_t serverSequence,
                            int retryIndex) override;
  void TrackCriticalError(const std::string& errorType, const std::string& errorMessage, const std::string& stackTrace,
                          bool userDataSafe) override;
  void TrackSyncWaitCompleted(const std::string& syncingInstallationId, int totalRetries, int totalWaitMs) override;
  void TrackConflictAutoResolved(const std::string& objectType, const std::string& reason, int retryIndex) override;
  void TrackConflictResolved(const std::string& objectType, ConflictResolution resolution, int retryIndex) override;
  void TrackAutoResolveOverridden(const std::string& objectType, const std::string& reason,
                                  ConflictResolution resolution, int retryIndex) override;
  void TrackWriteTimedOut(int retryIndex) override;
  void TrackConflictAfterWriteTimeout(const std::string& objectType, const std::string& classification,
                                      int retryIndex) override;
};

}  // namespace server
