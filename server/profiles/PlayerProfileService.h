#pragma once
#include <atomic>

#include "server/core/DebugServices.h"
#include "server/core/clients/GrpcPlayerProfileClient.h"
#include "server/profiles/IPlayerProfileService.h"
#include "server/profiles/OwnPlayerProfileCache.h"
#include "server/profiles/PlayerProfileLookup.h"

namespace server {

// When the player signs out or another player signs in, deletes the profile that an earlier release has stored on this
// device. Also has a cache for the profiles of other players, which nothing fills yet. Thread-safe.
class PlayerProfileService : public IPlayerProfileService,
                             public IPlayerProfileDebugService,
                             public IPlayerProfileLocalData {
 public:
  PlayerProfileService(const std::shared_ptr<IPlayerProfileClient>& client,  // not used yet
                       std::shared_ptr<const NakamaSettingsAsset> settings,
                       std::shared_ptr<IOwnPlayerProfileStore> ownProfileStore);  // may be null

  PlayerProfileLookup& Lookup() { return lookup_; }
  void ClearCache() override;
  void AcceptOwner(const std::string& userId) override;
  void DropPersistedProfile() override;
  void Dispose() override;

 private:
  PlayerProfileLookup lookup_;
  const std::shared_ptr<OwnPlayerProfileCache> ownProfileCache_;
  std::atomic<bool> isDisposed_ = false;
};

}  // namespace server
