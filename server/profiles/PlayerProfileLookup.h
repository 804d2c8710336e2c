#pragma once
#include <optional>
#include <string>

#include "sdk/core/LruCache.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/profiles/PlayerData.h"

namespace server {

// Profiles of other players, each kept for the time in the settings. Code that fetches a profile stores it here.
// Thread-safe.
class PlayerProfileLookup {
 public:
  explicit PlayerProfileLookup(const NakamaSettingsAsset& settings);  // throws if the capacity is below 1

  void Keep(const PlayerData& profile);
  std::optional<PlayerData> Find(const std::string& userId);
  void Clear();

 private:
  std::optional<sdk::LruCache<std::string, PlayerData>> cache_;  // empty if the settings allow no caching
};

}  // namespace server
