#pragma once
#include "sdk/core/OstraLifecycleService.h"
#include "server/storage/CloudStorageSettings.h"
#include "server/storage/IStorageService.h"

namespace server {

// Writes what is dirty whenever the game may be about to end. What failed is tried again once after the next
// synchronization. On the main thread, where the storage module makes it.
class StorageAutomaticBackingCoordinator : public std::enable_shared_from_this<StorageAutomaticBackingCoordinator> {
 public:
  StorageAutomaticBackingCoordinator(std::shared_ptr<IStorageService> storageService,
                                     const CloudStorageSettingsAsset& settings,
                                     std::shared_ptr<sdk::OstraLifecycleService> lifecycleService,
                                     std::function<bool()> isSignedIn);

  void Start();
  void Stop();
  void Dispose();  // for good

  void TriggerFlushDirty();  // now, if the settings allow it; the end of the program waits for it a little

 private:
  bool CanFlush() const;
  base::SharedTask<> FlushDirtyAsync();
  void RetryAfterNextSync();
  void RetryAfterSync();

  const std::shared_ptr<IStorageService> storageService_;
  const CloudStorageSettingsAsset settings_;
  std::shared_ptr<sdk::OstraLifecycleService> lifecycleService_;  // until it is disposed
  const std::function<bool()> isSignedIn_;
  base::Subscription pause_, focus_, quit_;
  std::atomic<std::uint64_t> retry_ = 0;
  std::atomic<bool> isDisposed_ = false;
};

}  // namespace server
