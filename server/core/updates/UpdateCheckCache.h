#pragma once
#include <array>
#include <optional>
#include <string>

#include "base/Time.h"
#include "server/core/updates/UpdateCheck.h"

namespace server {

// The server's last answer that the player should or must update this version of the game. Other answers are not
// stored.
struct UpdateCheckCacheEntry {
  std::string Version = {};
  UpdateCheckResponse Response = {};
  base::Date CachedAtUtc = {};
  std::optional<int> TtlMinutesAtWrite = {};  // the limit of the settings at that time; 0: no limit

  bool HasTtlRecord() const { return TtlMinutesAtWrite.has_value(); }
  double AgeMinutes() const;
  // Whether the answer is young enough to be used. `ttlMinutes` is the limit in the present settings; below 1: no
  // limit. With a limit, the answer must be younger than both this limit and TtlMinutesAtWrite. Without a limit, every
  // answer that was stored without a limit is fresh, and no other.
  bool IsFresh(int ttlMinutes) const;
};

// Stores the answer between launches. Main thread only.
class UpdateCheckCache {
 public:
  static const std::array<const char*, 5> CacheKeys;  // in the preferences
  // Empty if stored for another version.
  static std::optional<UpdateCheckCacheEntry> TryRead(const std::string& currentVersion);
  static void Persist(const std::string& version, const UpdateCheckResponse& response, int ttlMinutes);
  static void Clear();
};

}  // namespace server
