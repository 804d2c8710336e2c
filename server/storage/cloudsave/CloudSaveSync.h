#pragma once
#include "base/SharedSemaphore.h"
#include "server/storage/IStorageService.h"

namespace server {

// Gets the storage synchronized for the cloud save, and takes no for an answer. Main thread.
class CloudSaveSync : public std::enable_shared_from_this<CloudSaveSync> {
 public:
  static constexpr std::int64_t ResyncWaitMs = 20000;  // the longest wait for a synchronization under way
  explicit CloudSaveSync(std::shared_ptr<IStorageService> storage)
      : storage_(base::Given(std::move(storage), "storage")) {}

  // Whether it is. One run at a time; fails only when the token is cancelled.
  base::SharedTask<bool> RunAsync(base::CancellationToken token = {});

 private:
  base::SharedTask<bool> SyncAsync(base::CancellationToken token);
  base::SharedTask<bool> WaitForRunningSyncAsync(base::CancellationToken token);

  const std::shared_ptr<IStorageService> storage_;
  base::SharedSemaphore gate_{1};
  bool hasSynced_ = false;  // by ourselves
  bool isWarned_ = false;   // since the last success
};

}  // namespace server
