#pragma once
#include <string>

namespace sdk {

enum class SettingsLoadStatus { Ok, MissingFile, EmptyIdentifier, UnresolvableType, LoadFailed, RuntimeNotInBuild };

// Explains why settings could not be loaded. `settingsType` is the name of their class, such as "NakamaSettingsAsset".
struct SettingsLoadDiagnostics {
  static SettingsLoadStatus TryDiagnoseRuntime(const std::string& settingsType, std::string& message);
  // Does nothing if `message` is empty. A missing file is logged as a warning, anything else as an error.
  static void LogLoadFailure(const std::string& settingsType, SettingsLoadStatus status, const std::string& message);
};

}  // namespace sdk
