#pragma once
#include <cstdint>
#include <string>

#include "server/storage/sync/ConflictResolver.h"

namespace server {

// Receives events about the player's stored data. Register trackers with IStorageTrackerRegistry. `objectType` is
// always a storage key. Called on any thread; exceptions are logged.
class IStorageEventTracker {
 public:
  virtual ~IStorageEventTracker() = default;
  virtual void TrackReadResult(const std::string& objectType, int durationMs, int sizeBytes, bool notFound,
                               bool success) = 0;
  virtual void TrackWriteResult(const std::string& objectType, int durationMs, int sizeBytes, bool success) = 0;
  virtual void TrackConflictOnWrite(const std::string& objectType, std::int64_t attemptSequence,
                                    std::int64_t serverSequence, int retryIndex) = 0;
  virtual void TrackCriticalError(const std::string& errorType, const std::string& errorMessage,
                                  const std::string& stackTrace, bool userDataSafe) = 0;
  virtual void TrackSyncWaitCompleted(const std::string& syncingInstallationId, int totalRetries, int totalWaitMs) = 0;
};

// Optional interfaces: a tracker that also derives from one of these receives its events, too.
class IStorageConflictEventTracker {
 public:
  virtual ~IStorageConflictEventTracker() = default;
  virtual void TrackConflictAutoResolved(const std::string& objectType, const std::string& reason, int retryIndex) = 0;
  virtual void TrackConflictResolved(const std::string& objectType, ConflictResolution resolution, int retryIndex) = 0;
};

class IStorageAutoResolveEventTracker {
 public:
  virtual ~IStorageAutoResolveEventTracker() = default;
  virtual void TrackAutoResolveOverridden(const std::string& objectType, const std::string& reason,
                                          ConflictResolution resolution, int retryIndex) = 0;
};

class IStorageWriteTimeoutEventTracker {
 public:
  virtual ~IStorageWriteTimeoutEventTracker() = default;
  virtual void TrackWriteTimedOut(int retryIndex) = 0;
  virtual void TrackConflictAfterWriteTimeout(const std::string& objectType, const std::string& classification,
                                              int retryIndex) = 0;
};

}  // namespace server
