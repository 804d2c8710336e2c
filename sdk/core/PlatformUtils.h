#pragma once
#include <string>

namespace sdk {

// Names and versions of this build, from the device and the core's settings.
struct PlatformUtils {
  static std::string Platform();  // "Android"
  static std::string PlatformString() { return "android"; }
  static std::string DeviceModel();
  static constexpr bool IsEditor = false;
  static std::string Version();   // "1.0.0"
  static std::string BundleId();  // "com.morvik.tower"
  // How this build reached the device. If the settings do not name it: "Store" if IsForStores, else "DeveloperBuild".
  static std::string InstallMode();

  inline static bool IsForStores = false;  // `main` sets it in a program without the debug screen

  // ---- for callers outside this game ----
  static std::string VersionCode();  // "17"
};

}  // namespace sdk
