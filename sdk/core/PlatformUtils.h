#pragma once
#include <string>

namespace sdk {

// What this build calls itself. From the device, and the settings of the core.
struct PlatformUtils {
  static std::string Platform();  // "Android"
  static std::string PlatformString() { return "android"; }
  static std::string DeviceModel();
  static constexpr bool IsEditor = false;
  static std::string Version();      // "1.0.0"
  static std::string VersionCode();  // "17"
  static std::string BundleId();     // "com.morvik.tower"
  static std::string InstallMode();  // how this build reached the device: "Store", "DeveloperBuild"

  inline static bool IsForStores = false;  // for the program: what counts when the settings have no install mode
};

}  // namespace sdk
