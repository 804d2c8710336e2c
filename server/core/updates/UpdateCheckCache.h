#pragma once
#include <array>
#include <optional>
#include <string>

#include "base/Time.h"
#include "server/core/updates/UpdateCheck.h"

namespace server {

// What the server last said about this version of the game.
struct UpdateCheckCacheEntry {
  std::string Version = {};
  UpdateCheckResponse Response = {};
  base::Date CachedAtUtc = {};
  std::optional<int> TtlMinutesAtWrite = {};

  bool HasTtlRecord() const { return TtlMinutesAtWrite.has_value(); }
  double AgeMinutes() const;
  bool IsFresh(int ttlMinutes) const;  // with the time that the settings allow today; below 1 means without end
};

// Keeps it between launches. Main thread.
class UpdateCheckCache {
 public:
  static const std::array<const char*, 5> CacheKeys;                                       // of the preferences
  static std::optional<UpdateCheckCacheEntry> TryRead(const std::string& currentVersion);  // none of another version
  static void Persist(const std::string& version, const UpdateCheckResponse& response, int ttlMinutes);
  static void Clear();
};

}  // namespace server
