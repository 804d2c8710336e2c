#pragma once
#include <string>

namespace sdk {

enum class SettingsLoadStatus { Ok, MissingFile, EmptyIdentifier, UnresolvableType, LoadFailed, RuntimeNotInBuild };

// Explains why settings are missing. `settingsType` is the name of their class, such as "NakamaSettingsAsset".
struct SettingsLoadDiagnostics {
  static SettingsLoadStatus TryDiagnoseRuntime(const std::string& settingsType, std::string& message);
  // Does nothing without a message. A missing file is a warning, anything else an error.
  static void LogLoadFailure(const std::string& settingsType, SettingsLoadStatus status, const std::string& message);
};

}  // namespace sdk
