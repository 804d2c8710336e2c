#include "sdk/core/PlatformUtils.h"

#include "engine/platform/Device.h"
#include "sdk/core/CoreSettings.h"

namespace sdk {

static const CoreSettings& Settings() {
  static const auto settings = SettingsAsset::LoadOrDefault<CoreSettings>();
  return settings;
}

std::string PlatformUtils::Version() { return engine::Device::AppVersion(); }
std::string PlatformUtils::Platform() { return engine::Device::PlatformName(); }
std::string PlatformUtils::DeviceModel() { return engine::Device::Model(); }
std::string PlatformUtils::VersionCode() {
  const std::string& code = Settings().versionCode;
  return code.empty() ? "0" : code;
}
std::string PlatformUtils::InstallMode() {
  const std::string& chosen = Settings().installMode;
  return !chosen.empty() ? chosen : IsForStores ? "Store" : "DeveloperBuild";
}
std::string PlatformUtils::BundleId() { return Settings().bundleId; }

}  // namespace sdk
