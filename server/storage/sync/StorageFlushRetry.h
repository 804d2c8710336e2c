#pragma once
#include "server/storage/sync/FlushOperation.h"
#include "server/storage/sync/StorageConflictResolution.h"

namespace server {

// Knows whether another try of a flush may help, and prepares it: waits for the network, or settles what the server has
// refused since its row is another one. Called with the storage's lock held.
class StorageFlushRetry {
 public:
  using Token = base::CancellationToken;
  StorageFlushRetry(StorageCore& core, StorageConflictResolution& resolution) : core_(core), resolution_(resolution) {}

  // After a result that is no success. True: the objects are to be staged again. False: the result stands.
  base::SharedTask<bool> RetryFlush(FlushOperationRef operation, Token token);

  struct Refusal {
    std::string key;
    std::int64_t sent = 0, onServer = 0;  // the row's number, here and there
  };

 private:
  base::SharedTask<bool> RetrySequenceOutOfOrderAsync(FlushOperationRef operation, Token token);
  base::SharedTask<std::optional<ServerRows>> FetchSequenceConflictRemoteAsync(FlushOperationRef operation,
                                                                               std::vector<std::string> keys,
                                                                               Token token);
  // Compares the copies with the rows. Those without a row to compare only get the number that the server wants.
  base::SharedTask<> SettleAsync(std::vector<Refusal> refused, ServerRows rows, int retryIndex, Token token);
  void Renumber(const Refusal& refusal);
  bool IsUnreadable(const SyncedStorageObject& row) const;
  base::SharedTask<> PauseAsync(int pauseMs, Token token);

  StorageCore& core_;
  StorageConflictResolution& resolution_;
};

}  // namespace server
