#pragma once
#include <optional>
#include <string>

#include "sdk/core/LruCache.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/profiles/PlayerData.h"

namespace server {

// Profiles of other players, each kept for the time in the settings. Not filled yet: code that fetches a profile must
// call Keep. Thread-safe.
class PlayerProfileLookup {
 public:
  // Throws if the settings allow caching, but with a capacity below 1.
  explicit PlayerProfileLookup(const NakamaSettingsAsset& settings);

  void Keep(const PlayerData& profile);
  std::optional<PlayerData> Find(const std::string& userId);
  void Clear();

 private:
  std::optional<sdk::LruCache<std::string, PlayerData>> cache_;  // empty if the settings allow no caching
};

}  // namespace server
