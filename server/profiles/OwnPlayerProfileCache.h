#pragma once
#include <mutex>

#include "server/profiles/OwnPlayerProfileFileStore.h"

namespace server {

// Deletes the profile that an earlier release has stored on this device, as soon as its player signs out or another
// player signs in. Nothing else uses this profile yet. Thread-safe.
class OwnPlayerProfileCache : public std::enable_shared_from_this<OwnPlayerProfileCache> {
 public:
  // If `store` is null, nothing is stored on the device.
  explicit OwnPlayerProfileCache(std::shared_ptr<IOwnPlayerProfileStore> store) : store_(std::move(store)) {}

  void Load();                                  // call once at the start; reads in the background
  void AcceptOwner(const std::string& userId);  // empty: accepts any owner
  void DropPersisted();                         // deletes the stored profile, even if it is being read
  void Dispose();                               // ignores what is still being read

 private:
  base::FreeTask<> LoadSnapshotAsync(int generation);
  void DropPersistedSnapshot();  // call it and IsAnothers with the lock held
  bool IsAnothers(const PlayerData& profile) const {
    return !acceptedOwnerId_.empty() && profile.Id != acceptedOwnerId_;
  }

  const std::shared_ptr<IOwnPlayerProfileStore> store_;
  std::mutex mutex_;
  std::optional<PlayerData> diskSnapshot_;
  std::string acceptedOwnerId_;
  int persistedGeneration_ = 0;
  bool isDisposed_ = false;
};

}  // namespace server
