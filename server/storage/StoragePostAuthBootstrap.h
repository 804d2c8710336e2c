#pragma once
#include <atomic>
#include <typeinfo>

#include "server/core/INakamaApiEvents.h"
#include "server/storage/IStorageService.h"

namespace server {

// After each sign-in, removes another account's data from the device and synchronizes the storage in the background.
// Created, attached and detached by the storage module. Thread-safe.
class StoragePostAuthBootstrap : public std::enable_shared_from_this<StoragePostAuthBootstrap> {
 public:
  static std::shared_ptr<IStorageService> Api();  // throws if the storage does not run

  // If `autoSyncOnAuth` is false, sign-ins synchronize only after other code has synchronized once.
  void Attach(INakamaApiEvents& apiService, IStorageService& storageService, bool autoSyncOnAuth);
  void DetachFromAuthentication(INakamaApiEvents& apiService);
  void DetachFromStorage(IStorageService& storageService);
  void ReattachAfterClearingShutdown();  // call after a logout, which has removed all subscribers of the storage

 private:
  void AttachToStorage(IStorageService& storageService);
  // The sign-in waits for this task.
  base::SharedTask<> OnPostAuthenticationCompleted(std::string userId, bool recovered, base::CancellationToken session);
  void OnEnableAutoSync();
  base::FreeTask<> EnsureSyncedInBackgroundAsync(std::shared_ptr<IStorageService> storage,
                                                 base::CancellationToken session);

  std::atomic<bool> syncsOnAuth_ = false;
  // The number of the subscription to OnSynced. Only valid for the storage `attachedTo_`: the game may replace the
  // storage by another object.
  std::atomic<std::uint64_t> onSynced_ = 0;
  std::atomic<const IStorageService*> attachedTo_ = nullptr;  // never dereferenced
  std::atomic<const std::type_info*> replacementWarned_ = nullptr;
};

}  // namespace server
