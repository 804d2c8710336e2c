#include "sdk/core/PlatformUtils.h"

#include "sdk/core/CoreSettings.h"

namespace sdk {

static const CoreSettings& Settings() {
  static const auto settings = SettingsAsset::LoadOrDefault<CoreSettings>();
  return settings;
}

std::string PlatformUtils::Version() { return Settings().version; }
std::string PlatformUtils::VersionCode() { return Settings().versionCode; }
std::string PlatformUtils::InstallMode() {
  const std::string& chosen = Settings().installMode;
  return !chosen.empty() ? chosen : IsForStores ? "Store" : "DeveloperBuild";
}
std::string PlatformUtils::BundleId() { return Settings().bundleId; }

}  // namespace sdk
