#include "sdk/lyr/LyrPreferences.h"

#include "engine/platform/Preferences.h"

namespace sdk {
using engine::Preferences;

static const std::string testAds = "lyr_test_ads_enabled", debugMode = "lyr_debug_mode_enabled";

bool LyrPreferences::IsTestAdsEnabled() { return Preferences::GetInt(testAds) == 1; }
void LyrPreferences::SetTestAdsEnabled(bool enabled) { Preferences::Set(testAds, enabled ? 1 : 0); }
bool LyrPreferences::IsDebugModeEnabled() { return Preferences::GetInt(debugMode) == 1; }
void LyrPreferences::SetDebugModeEnabled(bool enabled) { Preferences::Set(debugMode, enabled ? 1 : 0); }

}  // namespace sdk
