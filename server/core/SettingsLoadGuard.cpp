#include "server/core/SettingsLoadGuard.h"

#include "base/Errors.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/NakamaLogger.h"

namespace server {

std::string SettingsLoadGuard::BuildMissingSettingsMessage(const std::string& menuPath,
                                                           const std::string& displayName) {
  if (!sdk::SettingsAsset::Read(displayName).empty()) {  // there are some, which cannot be understood
    return displayName + " missing! Check 'Project Settings > " + menuPath + "' and review your build logs.";
  }
  return displayName + " settings not found in this build. Configure via Project Settings > " + menuPath +
         " before building.";
}

void SettingsLoadGuard::ThrowIfNull(const void* settings, const std::string& menuPath, const std::string& displayName) {
  if (settings) return;
  const std::string text = BuildMissingSettingsMessage(menuPath, displayName);
  NakamaLogger::Build().Error(text);
  throw base::InvalidOperation(text);
}

}  // namespace server
