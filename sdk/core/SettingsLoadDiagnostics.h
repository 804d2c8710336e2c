#pragma once
#include <string>

namespace sdk {

enum class SettingsLoadStatus { Ok, MissingFile, EmptyIdentifier, UnresolvableType, LoadFailed, RuntimeNotInBuild };

// Explains why settings cannot be loaded. `settingsType` is the name of their class, such as "NakamaSettingsAsset".
struct SettingsLoadDiagnostics {
  // Sets `message` to the explanation, or to an empty text if the settings can be loaded.
  static SettingsLoadStatus TryDiagnoseRuntime(const std::string& settingsType, std::string& message);
  // Logs the message as an error, or as a warning if the status is MissingFile. Does nothing if the message is empty.
  static void LogLoadFailure(const std::string& settingsType, SettingsLoadStatus status, const std::string& message);
};

}  // namespace sdk
