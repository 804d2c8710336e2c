#include "server/core/SettingsLoadGuard.h"

#include "base/Errors.h"
#include "engine/platform/Files.h"
#include "server/core/NakamaLogger.h"

namespace server {

static bool IsInBuild(const std::string& name) {
  try {
    return !engine::Files::ReadAsset("settings/" + name + ".json").empty();
  } catch (const std::exception&) {
    return false;
  }
}

std::string SettingsLoadGuard::BuildMissingSettingsMessage(const std::string& menuPath,
                                                           const std::string& displayName) {
  if (IsInBuild(displayName)) {  // and cannot be read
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
