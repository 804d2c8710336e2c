#pragma once
#include <string>

namespace sdk {

enum class SettingsLoadStatus { Ok, MissingFile, EmptyIdentifier, UnresolvableType, LoadFailed, RuntimeNotInBuild };

// Tells why there are no settings. Their type is the name of their class, such as "NakamaSettingsAsset".
struct SettingsLoadDiagnostics {
  static SettingsLoadStatus TryDiagnoseRuntime(const std::string& settingsType, std::string& message);
  // Nothing without a message; a missing file is a warning, anything else an error.
  static void LogLoadFailure(const std::string& settingsType, SettingsLoadStatus status, const std::string& message);
};

}  // namespace sdk
