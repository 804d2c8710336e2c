#include "server/core/updates/UpdateCheckCache.h"

#include <algorithm>

#include "base/ParseNumber.h"
#include "engine/platform/Preferences.h"

namespace server {
using engine::Preferences;

namespace {
constexpr const char* urlKey = "nakama.update_check.cached_url";
constexpr const char* versionKey = "nakama.update_check.cached_version";
constexpr const char* actionKey = "nakama.update_check.cached_action";
constexpr const char* timeKey = "nakama.update_check.cached_at";
constexpr const char* ttlKey = "nakama.update_check.cached_ttl_minutes";

// Returns the earliest date for an unreadable text. Keeps a time that is later than now: IsFresh returns false for it.
base::Date TimeOf(const std::string& text) {
  constexpr std::int64_t last = 3'155'378'975'999'999'999;  // the end of the year 9999
  const std::int64_t ticks = base::ParseWhole(text).value_or(0);
  return ticks > 0 && ticks <= last ? base::Date::FromTicks(ticks) : base::Date();
}
}  // namespace

const std::array<const char*, 5> UpdateCheckCache::CacheKeys = {urlKey, versionKey, actionKey, timeKey, ttlKey};

double UpdateCheckCacheEntry::AgeMinutes() const {
  return static_cast<double>(base::Date::UtcNow().Ticks() - CachedAtUtc.Ticks()) / (60.0 * base::Date::TicksPerSecond);
}

bool UpdateCheckCacheEntry::IsFresh(int ttlMinutes) const {
  if (!HasTtlRecord()) return false;
  if (ttlMinutes < 1) return *TtlMinutesAtWrite < 1;
  const int limit = *TtlMinutesAtWrite > 0 ? std::min(*TtlMinutesAtWrite, ttlMinutes) : ttlMinutes;
  return AgeMinutes() >= 0 && AgeMinutes() < limit;
}

std::optional<UpdateCheckCacheEntry> UpdateCheckCache::TryRead(const std::string& currentVersion) {
  if (currentVersion.empty() || Preferences::GetText(versionKey) != currentVersion) return std::nullopt;
  const int action = Preferences::GetInt(actionKey);
  const bool isKnown = action >= 0 && action <= static_cast<int>(UpdateCheckAction::None);
  UpdateCheckCacheEntry entry{.Version = currentVersion,
                              .Response = {Preferences::GetText(urlKey),
                                           isKnown ? static_cast<UpdateCheckAction>(action) : UpdateCheckAction::Force},
                              .CachedAtUtc = TimeOf(Preferences::GetText(timeKey))};
  if (entry.Response.Action == UpdateCheckAction::None) return std::nullopt;
  if (Preferences::Has(ttlKey)) entry.TtlMinutesAtWrite = Preferences::GetInt(ttlKey);
  return entry;
}

void UpdateCheckCache::Persist(const std::string& version, const UpdateCheckResponse& response, int ttlMinutes) {
  if (response.Action == UpdateCheckAction::None || version.empty()) return;
  Preferences::Set(versionKey, version);
  Preferences::Set(urlKey, response.UpdateUrl);
  Preferences::Set(actionKey, static_cast<int>(response.Action));
  Preferences::Set(timeKey, std::to_string(base::Date::UtcNow().Ticks()));
  Preferences::Set(ttlKey, std::max(0, ttlMinutes));
}

void UpdateCheckCache::Clear() {
  for (const char* key : CacheKeys) Preferences::Delete(key);
}

}  // namespace server
