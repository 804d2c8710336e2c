#include "debugger/AdsDebugManager.h"

#include "engine/platform/Preferences.h"

namespace debugger {
using engine::Preferences;

static constexpr const char *interstitialKey = "Morvik_DebugFSBadge", *videoKey = "Morvik_DebugRVBadge";

static void Set(const char* key, bool enabled, const base::Event<bool>& changed) {
  Preferences::Set(key, enabled ? 1 : 0);
  Preferences::Save();
  changed.Raise(enabled);
}

bool AdsDebugManager::IsInterstitialAdStateBadgeEnabled() { return Preferences::GetInt(interstitialKey, 1) == 1; }
void AdsDebugManager::SetInterstitialAdStateBadgeEnabled(bool enabled) {
  Set(interstitialKey, enabled, InterstitialAdStateBadgeChanged);
}
bool AdsDebugManager::IsRewardedVideoAdStateBadgeEnabled() { return Preferences::GetInt(videoKey, 1) == 1; }
void AdsDebugManager::SetRewardedVideoAdStateBadgeEnabled(bool enabled) {
  Set(videoKey, enabled, RewardedVideoAdStateBadgeChanged);
}

}  // namespace debugger
