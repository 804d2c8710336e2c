#pragma once
#include <string>

namespace server {

// For settings without which a part of the client cannot start.
class SettingsLoadGuard {
 public:
  // Logs the message below, and throws it as InvalidOperation, when the build has no such settings.
  static void ThrowIfNull(const void* settings, const std::string& menuPath, const std::string& displayName);
  static std::string BuildMissingSettingsMessage(const std::string& menuPath, const std::string& displayName);
};

}  // namespace server
