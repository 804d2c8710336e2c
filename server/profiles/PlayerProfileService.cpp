/*
 * Joins the lookup for other players' profiles and the cache for the player's own stored profile.
 * The constructor already starts the background read of the latter. After Dispose, ClearCache
 * throws, while AcceptOwner and DropPersistedProfile do nothing.
 */
#include "server/profiles/PlayerProfileService.h"

namespace server {

PlayerProfileService::PlayerProfileService(const std::shared_ptr<IPlayerProfileClient>& client,
                                           std::shared_ptr<const NakamaSettingsAsset> settings,
                                           std::shared_ptr<IOwnPlayerProfileStore> ownProfileStore)
    : lookup_(*base::Given(std::move(settings), "settings")),
      ownProfileCache_(std::make_shared<OwnPlayerProfileCache>(std::move(ownProfileStore))) {
  base::Given(client, "client");
  ownProfileCache_->Load();
}

void PlayerProfileService::ClearCache() {
  if (isDisposed_) throw base::ObjectDisposed("PlayerProfileService has been disposed.");
  lookup_.Clear();
}

void PlayerProfileService::AcceptOwner(const std::string& userId) {
  if (!isDisposed_) ownProfileCache_->AcceptOwner(userId);
}

void PlayerProfileService::DropPersistedProfile() {
  if (!isDisposed_) ownProfileCache_->DropPersisted();
}

void PlayerProfileService::Dispose() {
  // The exchange lets only the first caller through, even if two threads call at once.
  if (isDisposed_.exchange(true)) return;
  lookup_.Clear();
  ownProfileCache_->Dispose();
}

}  // namespace server
