#pragma once

namespace sdk {

// What a tester has switched on for the advert network. It stays between starts.
struct LyrPreferences {
  static bool IsTestAdsEnabled();
  static void SetTestAdsEnabled(bool enabled);
  static bool IsDebugModeEnabled();
  static void SetDebugModeEnabled(bool enabled);
};

}  // namespace sdk
