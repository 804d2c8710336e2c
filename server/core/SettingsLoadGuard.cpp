/*
 * Stops a part of the client whose settings are missing, with the same text in the log and in the
 * exception. The text uses the diagnosis of the SDK if there is one, and otherwise a general hint.
 */
#include "server/core/SettingsLoadGuard.h"

#include "base/Errors.h"
#include "sdk/core/SettingsLoadDiagnostics.h"
#include "server/core/NakamaLogger.h"

namespace server {

std::string SettingsLoadGuard::BuildMissingSettingsMessage(const std::string& menuPath,
                                                           const std::string& displayName) {
  std::string diagnosis;
  // The result can be ignored, since an empty text already leads to the general hint below.
  sdk::SettingsLoadDiagnostics::TryDiagnoseRuntime(displayName, diagnosis);
  if (!diagnosis.empty()) return diagnosis + " Configure via Project Settings > " + menuPath + " before building.";
  return displayName + " missing! Check 'Project Settings > " + menuPath + "' and review your build logs.";
}

void SettingsLoadGuard::ThrowIfNull(const void* settings, const std::string& menuPath, const std::string& displayName) {
  if (settings) return;
  const std::string text = BuildMissingSettingsMessage(menuPath, displayName);
  NakamaLogger::Build().Error(text);
  throw base::InvalidOperation(text);
}

}  // namespace server
