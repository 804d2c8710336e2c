#pragma once
#include <mutex>

#include "server/profiles/OwnPlayerProfileFileStore.h"

namespace server {

// The player's own profile. What the device has of it stays only as long as he does. From any thread.
class OwnPlayerProfileCache : public std::enable_shared_from_this<OwnPlayerProfileCache> {
 public:
  explicit OwnPlayerProfileCache(std::shared_ptr<IOwnPlayerProfileStore> store)  // none: nothing is on the device
      : store_(std::move(store)) {}

  void Load();                                  // once, at the start; goes on after it has returned
  void AcceptOwner(const std::string& userId);  // empty: anybody
  void DropPersisted();                         // also what is being read
  void Dispose();                               // what is being read counts no more

 private:
  base::SharedTask<> LoadSnapshotAsync(int generation);
  void DropPersistedSnapshot();  // these two with the lock held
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
