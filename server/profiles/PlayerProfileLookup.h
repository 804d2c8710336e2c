#pragma once
#include <optional>
#include <string>

#include "sdk/core/LruCache.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/profiles/PlayerData.h"

namespace server {

// Other players' profiles, each for as long as the settings say. Whoever fetches one keeps it here. From any thread.
class PlayerProfileLookup {
 public:
  explicit PlayerProfileLookup(const NakamaSettingsAsset& settings);  // refuses a capacity below 1

  void Keep(const PlayerData& profile);
  std::optional<PlayerData> Find(const std::string& userId);
  void Clear();

 private:
  std::optional<sdk::LruCache<std::string, PlayerData>> cache_;  // none: the settings give them no time
};

}  // namespace server
