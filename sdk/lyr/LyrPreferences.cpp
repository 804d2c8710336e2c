/*
 * Stores switches as the integers 1 and 0 in the engine's preferences, under one key each.
 */
#include "sdk/lyr/LyrPreferences.h"

#include "engine/platform/Preferences.h"

namespace sdk {
using engine::Preferences;

// Renaming a key would lose the choice already stored under it.
static const std::string testAds = "lyr_test_ads_enabled", debugMode = "lyr_debug_mode_enabled";

bool LyrPreferences::GetBool(const std::string& key, bool otherwise) {
  // Only a stored 1 is true; `otherwise` counts only while the key is absent.
  return Preferences::Has(key) ? Preferences::GetInt(key) == 1 : otherwise;
}
void LyrPreferences::SetBool(const std::string& key, bool value) { Preferences::Set(key, value ? 1 : 0); }

bool LyrPreferences::IsTestAdsEnabled() { return GetBool(testAds); }
void LyrPreferences::SetIsTestAdsEnabled(bool enabled) { SetBool(testAds, enabled); }
bool LyrPreferences::IsDebugModeEnabled() { return GetBool(debugMode); }
void LyrPreferences::SetIsDebugModeEnabled(bool enabled) { SetBool(debugMode, enabled); }

}  // namespace sdk
