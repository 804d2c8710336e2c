#include "debugger/AdsDebugManager.h"

#include "engine/platform/Preferences.h"

namespace debugger {
using engine::Preferences;

static const char* KeyOf(AdsDebugManager::Badge badge) {
  return badge == AdsDebugManager::Badge::Interstitial ? "Morvik_DebugFSBadge" : "Morvik_DebugRVBadge";
}

bool AdsDebugManager::IsBadgeEnabled(Badge badge) { return Preferences::GetInt(KeyOf(badge), 1) == 1; }
void AdsDebugManager::SetBadgeEnabled(Badge badge, bool enabled) {
  Preferences::Set(KeyOf(badge), enabled ? 1 : 0);
  Preferences::Save();
  BadgeChanged.Raise(badge, enabled);
}

}  // namespace debugger
