#pragma once
#include "sdk/core/OstraLifecycleService.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/IStorageService.h"

namespace server {

// Writes dirty objects whenever the game may be about to end. If a write fails while the storage is not synchronized,
// it is repeated after the synchronization. Created by the storage module on the main thread.
class StorageAutomaticBackingCoordinator : public std::enable_shared_from_this<StorageAutomaticBackingCoordinator> {
 public:
  StorageAutomaticBackingCoordinator(std::shared_ptr<IStorageService> storageService,
                                     const CloudStorageSettingsAsset& settings,
                                     std::shared_ptr<sdk::OstraLifecycleService> lifecycleService,
                                     std::function<bool()> isSignedIn);

  void Start();
  void Stop();
  void Dispose();  // cannot be undone

  // Writes now if the settings allow it; the end of the program waits for it for a limited time.
  void TriggerFlushDirty();

 private:
  bool CanFlush() const;
  base::FreeTask<> FlushDirtyAsync();
  void RetryAfterNextSync();
  void RetryAfterSync();

  const std::shared_ptr<IStorageService> storageService_;
  const CloudStorageSettingsAsset settings_;
  std::shared_ptr<sdk::OstraLifecycleService> lifecycleService_;  // null after Dispose
  const std::function<bool()> isSignedIn_;                        // only decides how a failure is logged
  base::Subscription pause_, focus_, quit_;
  std::atomic<std::uint64_t> retry_ = 0;
  std::atomic<bool> isDisposed_ = false;
};

}  // namespace server
