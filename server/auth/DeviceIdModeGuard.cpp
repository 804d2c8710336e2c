#include "server/auth/DeviceIdModeGuard.h"

#include "engine/platform/Preferences.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

void DeviceIdModeGuard::NoteLaunch(bool useStickyId, bool hasStoredSession) {
  constexpr const char* key = "nakama.device_id_mode";
  const std::string stored = engine::Preferences::GetText(key), mode = useStickyId ? "sticky" : "non_sticky";
  if (stored == mode) return;
  if (hasStoredSession && !stored.empty()) {
    NakamaLogger::Auth().Warn(
        "UseStickyId changed on this install ({} -> {}) while it has an account. Once its session is rejected, device "
        "auth uses the other id and the player lands on a new guest account. Do not change UseStickyId after launch.",
        stored, mode);
  }
  engine::Preferences::Set(key, mode);
}

}  // namespace server
