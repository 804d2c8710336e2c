#pragma once
#include <string>

namespace sdk {

// What a tester has switched on for the advert network. It stays between starts.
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
