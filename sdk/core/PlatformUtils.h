#pragma once
#include <string>

namespace sdk {

// Names and versions of this build, from the device and the core's settings.
struct PlatformUtils {
  static std::string Platform();  // "Android"
  static std::string PlatformString() { return "android"; }
  static std::string DeviceModel();
  static constexpr bool IsEditor = false;
  static std::string Version();      // "1.0.0"
  static std::string BundleId();     // "com.morvik.tower"
  static std::string InstallMode();  // how this build reached the device: "Store", "DeveloperBuild"

  inline static bool IsForStores = false;  // set by the program; InstallMode uses it if the settings name no mode

  // ---- for callers outside this game ----
  static std::string VersionCode();  // "17"
};

}  // namespace sdk
