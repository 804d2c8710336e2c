#include "sdk/core/SettingsAsset.h"

#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

std::string SettingsAsset::Read(std::string className) {
  if (className.ends_with("Asset")) className.resize(className.size() - 5);
  CoreLog().Info("Loading settings from {}", className);
  try {
    return engine::Files::ReadAsset("settings/" + className + ".json");
  } catch (const std::exception& error) {
    CoreLog().Error("{} settings not found in this build: {}", className, error.what());
    return "";
  }
}

}  // namespace sdk
