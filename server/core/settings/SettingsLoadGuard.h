#pragma once
#include <memory>
#include <string>

#include "base/Record.h"

namespace server {

// Checks settings without which a part of the client cannot start.
class SettingsLoadGuard {
 public:
  // Logs the message below and throws it as InvalidOperation if `settings` is null.
  template <class Settings>
  static void ThrowIfNull(const std::shared_ptr<const Settings>& settings, const std::string& menuPath,
                          const std::string& displayName) {
    if (!settings) Throw(BuildMissingSettingsMessage(Settings::Fields().name, menuPath, displayName));
  }

  // `settingsType` is the name of the settings' class, such as "NakamaSettingsAsset".
  static std::string BuildMissingSettingsMessage(const std::string& settingsType, const std::string& menuPath,
                                                 const std::string& displayName);

 private:
  [[noreturn]] static void Throw(const std::string& message);
};

}  // namespace server
