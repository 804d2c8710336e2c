#pragma once
#include <string>

#include "engine/platform/Preferences.h"

namespace server {

// The id under which the game itself knew this device in earlier releases, once its account was moved. Main thread.
class MigratedGameLegacyDeviceId {
 public:
  static std::string Value() { return engine::Preferences::GetText(key_); }  // empty when there was none
  static void Remember(const std::string& legacyDeviceId) {
    if (legacyDeviceId.empty() || legacyDeviceId == Value()) return;
    engine::Preferences::Set(key_, legacyDeviceId);
    engine::Preferences::Save();
  }

 private:
  static constexpr const char* key_ = "nakama.legacy_migration.game_device_id";
};

}  // namespace server
