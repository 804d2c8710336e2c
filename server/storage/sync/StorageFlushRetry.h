#pragma once
#include "server/storage/sync/FlushOperation.h"
#include "server/storage/sync/StorageConflictResolution.h"

namespace server {

// Decides whether another attempt of a flush may help, and prepares it: waits for the network, or resolves differences
// if the server has refused rows. Call with the storage's lock held.
class StorageFlushRetry {
 public:
  using Token = base::CancellationToken;
  StorageFlushRetry(StorageCore& core, StorageConflictResolution& resolution) : core_(core), resolution_(resolution) {}

  // Call after an unsuccessful attempt. Returns true if another attempt must follow, false if the result is final.
  base::FreeTask<bool> RetryFlush(FlushOperationRef operation, Token token);

  struct Refusal {
    std::string key;
    std::int64_t sent = 0, onServer = 0;  // the sent sequence number, and the server's
  };

 private:
  base::FreeTask<bool> RetrySequenceOutOfOrderAsync(FlushOperationRef operation, Token token);
  base::FreeTask<std::optional<ServerRows>> FetchSequenceConflictRemoteAsync(FlushOperationRef operation,
                                                                             std::vector<std::string> keys,
                                                                             Token token);
  // Resolves the differences. Objects without a row to compare only get the sequence number that the server expects.
  base::FreeTask<> SettleAsync(std::vector<Refusal> refused, ServerRows rows, int retryIndex, Token token);
  void Renumber(const Refusal& refusal);
  bool IsUnreadable(const SyncedStorageObject& row) const;
  base::FreeTask<> PauseAsync(int pauseMs, Token token);

  StorageCore& core_;
  StorageConflictResolution& resolution_;
};

}  // namespace server
