/*
 * Keeps profiles by user ID in an optional LRU cache; when caching is off, Keep and Clear do
 * nothing and Find returns empty.
 */
#include "server/profiles/PlayerProfileLookup.h"

namespace server {

PlayerProfileLookup::PlayerProfileLookup(const NakamaSettingsAsset& settings) {
  const int capacity = settings.playerProfileCacheCapacity;
  const std::chrono::seconds timeToLive(settings.playerProfileCacheTtlSeconds);
  // Tested before the capacity, so a lifetime of 0 with a capacity of 0 is valid.
  if (timeToLive.count() == 0) return;
  if (capacity < 1) {
    throw base::ArgumentRangeError("CacheCapacity must be > 0", "settings", std::to_string(capacity));
  }
  cache_.emplace(capacity, timeToLive);
}

void PlayerProfileLookup::Keep(const PlayerData& profile) {
  if (cache_) cache_->Set(profile.Id, profile);
}
std::optional<PlayerData> PlayerProfileLookup::Find(const std::string& userId) {
  return cache_ ? cache_->TryGet(userId) : std::nullopt;
}
void PlayerProfileLookup::Clear() {
  if (cache_) cache_->Clear();
}

}  // namespace server
