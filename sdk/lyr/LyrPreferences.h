#pragma once
#include <string>

namespace sdk {

// Options of the advert network that a tester has switched on. They survive a restart.
struct LyrPreferences {
  static bool IsTestAdsEnabled();
  static void SetIsTestAdsEnabled(bool enabled);
  static bool IsDebugModeEnabled();
  static void SetIsDebugModeEnabled(bool enabled);

  // The same for any key.
  static bool GetBool(const std::string& key, bool otherwise = false);
  static void SetBool(const std::string& key, bool value);
};

}  // namespace sdk
