#pragma once
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "server/storage/StorageAncestorHash.h"

namespace server {

// Reports to the analytics what befell the player's data. Everything names a storage key and the number of the try.
// From any thread.
class StorageTracker {
 public:
  void ConflictOnWrite(const std::string& key, std::int64_t sent, std::int64_t onServer, int retryIndex) const;
  void ConflictAutoResolved(const std::string& key, const std::string& reason, int retryIndex) const;
  void AutoResolveOverridden(const std::string& key, const std::string& reason, const std::string& resolution,
                             int retryIndex) const;
  void ConflictResolved(const std::string& key, const std::string& resolution, int retryIndex) const;
  void SyncWaitCompleted(int totalRetries, int totalWaitMs) const;
  void CriticalError(const std::string& type, const std::string& message, bool isUserDataSafe) const;

  // A conflict that follows a write whose answer never came is told apart, once.
  void WriteTimedOut(const std::vector<std::string>& keys, int retryIndex);
  void ConflictClassified(const std::string& key, StorageConflictClassification classification, int retryIndex,
                          bool isOwnLateCommit);
  void ClearWriteTimeout(const std::string& key);
  void ClearWriteTimeouts();

 private:
  std::mutex mutex_;
  std::set<std::string> timedOut_;
};

}  // namespace server
