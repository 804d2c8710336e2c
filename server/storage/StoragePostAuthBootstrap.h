#pragma once
#include <atomic>
#include <typeinfo>

#include "server/core/INakamaApiEvents.h"
#include "server/storage/IStorageService.h"

namespace server {

// After each sign-in nothing of another account is left on the device, and the storage is synchronized in the
// background. The storage module makes one, attaches and detaches it. From any thread.
class StoragePostAuthBootstrap : public std::enable_shared_from_this<StoragePostAuthBootstrap> {
 public:
  static std::shared_ptr<IStorageService> Api();  // throws when the storage does not run

  // Without `autoSyncOnAuth` sign-ins synchronize only once somebody else has done it.
  void Attach(INakamaApiEvents& apiService, IStorageService& storageService, bool autoSyncOnAuth);
  void DetachFromAuthentication(INakamaApiEvents& apiService);
  void DetachFromStorage(IStorageService& storageService);
  void ReattachAfterClearingShutdown();  // which drops all subscribers of the storage

 private:
  void AttachToStorage(IStorageService& storageService);
  // The sign-in waits for it.
  base::SharedTask<> OnPostAuthenticationCompleted(std::string userId, bool recovered, base::CancellationToken session);
  void OnEnableAutoSync();
  base::SharedTask<> EnsureSyncedInBackgroundAsync(std::shared_ptr<IStorageService> storage,
                                                   base::CancellationToken session);

  std::atomic<bool> syncsOnAuth_ = false;
  std::atomic<std::uint64_t> onSynced_ = 0;                   // of this storage: the game may put another in its place
  std::atomic<const IStorageService*> attachedTo_ = nullptr;  // only compared
  std::atomic<const std::type_info*> replacementWarned_ = nullptr;
};

}  // namespace server
