/*
 * Builds the error for missing settings, preferring a diagnosis made at run time to the general
 * text, then logs and throws it.
 */
#include "server/core/settings/SettingsLoadGuard.h"

#include "base/Errors.h"
#include "sdk/core/SettingsLoadDiagnostics.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::string SettingsLoadGuard::BuildMissingSettingsMessage(const std::string& settingsType, const std::string& menuPath,
                                                           const std::string& displayName) {
  std::string diagnosis;
  // The text alone decides: if it stays empty, the general message is used.
  sdk::SettingsLoadDiagnostics::TryDiagnoseRuntime(settingsType, diagnosis);
  if (!diagnosis.empty()) return diagnosis + " Configure via Project Settings > " + menuPath + " before building.";
  return displayName + " missing! Check 'Project Settings > " + menuPath + "' and review your build logs.";
}

void SettingsLoadGuard::Throw(const std::string& message) {
  // Logged first, so the message is recorded even if a caller catches the exception.
  NakamaLogger::Build().Error(message);
  throw base::InvalidOperation(message);
}

}  // namespace server
