#pragma once
#include <array>
#include <optional>
#include <string>

#include "base/Time.h"
#include "server/core/updates/UpdateCheck.h"

namespace server {

// The server's last answer about this version of the game, if the player should or must update.
struct UpdateCheckCacheEntry {
  std::string Version = {};
  UpdateCheckResponse Response = {};
  base::Date CachedAtUtc = {};
  std::optional<int> TtlMinutesAtWrite = {};

  bool HasTtlRecord() const { return TtlMinutesAtWrite.has_value(); }
  double AgeMinutes() const;
  // `ttlMinutes` is the limit in the present settings. The shorter one of this and TtlMinutesAtWrite counts; below 1
  // means no limit. An answer that was stored with a limit is not fresh if there is no limit now.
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
