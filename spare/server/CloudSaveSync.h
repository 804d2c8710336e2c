#pragma once
#include "base/SharedSemaphore.h"
#include "server/storage/IStorageService.h"

namespace server {

// Synchronizes all objects of the storage for CloudSaveFacade. Our game uses neither class, but its own
// game::CloudSaveSync. A failed synchronization is not an error. Main thread only.
class CloudSaveSync : public std::enable_shared_from_this<CloudSaveSync> {
 public:
  static constexpr std::int64_t ResyncWaitMs = 20000;  // limit for waiting for a synchronization under way
  explicit CloudSaveSync(std::shared_ptr<IStorageService> storage)
      : storage_(base::Given(std::move(storage), "storage")) {}

  // Returns whether the storage is synchronized. Runs one at a time; fails only if the token is cancelled.
  base::SharedTask<bool> RunAsync(base::CancellationToken token = {});

 private:
  base::SharedTask<bool> SyncAsync(base::CancellationToken token);
  base::SharedTask<bool> WaitForRunningSyncAsync(base::CancellationToken token);

  const std::shared_ptr<IStorageService> storage_;
  base::SharedSemaphore gate_{1};
  bool hasSynced_ = false;  // set when this class has synchronized the storage
  bool isWarned_ = false;   // a warning was logged since the last success
};

}  // namespace server
