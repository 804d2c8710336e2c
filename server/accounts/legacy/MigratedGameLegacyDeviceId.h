#pragma once
#include <string>

#include "engine/platform/Preferences.h"

namespace server {

// The id that the game itself used for this device in earlier releases. Stored once its account has been migrated. Main
// thread.
class MigratedGameLegacyDeviceId {
 public:
  static std::string Value() { return engine::Preferences::GetText(key_); }  // empty if there is none
  static void Remember(const std::string& legacyDeviceId) {
    if (legacyDeviceId.empty() || legacyDeviceId == Value()) return;
    engine::Preferences::Set(key_, legacyDeviceId);
    engine::Preferences::Save();
  }

 private:
  static constexpr const char* key_ = "nakama.legacy_migration.game_device_id";
};

}  // namespace server
