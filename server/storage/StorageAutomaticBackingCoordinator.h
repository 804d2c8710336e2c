#pragma once
#include "sdk/core/OstraLifecycleService.h"
#include "server/storage/StorageService.h"

namespace server {

// Writes what is dirty whenever the game may be about to end. What failed is tried again once after the next
// synchronization.
class StorageAutomaticBackingCoordinator : public std::enable_shared_from_this<StorageAutomaticBackingCoordinator> {
 public:
  explicit StorageAutomaticBackingCoordinator(std::shared_ptr<StorageService> storage) : storage_(std::move(storage)) {}

  void Start(const std::shared_ptr<sdk::OstraLifecycleService>& lifecycle);  // main thread, like the next one
  void Stop();
  void BackUp();  // now; the end of the program waits for it a little

 private:
  base::SharedTask<> FlushAsync();
  void RetryAfterNextSync();

  const std::shared_ptr<StorageService> storage_;
  std::shared_ptr<sdk::OstraLifecycleService> lifecycle_;  // while it runs
  base::Subscription pause_, focus_, quit_;
  std::atomic<std::uint64_t> retry_ = 0;
};

}  // namespace server
