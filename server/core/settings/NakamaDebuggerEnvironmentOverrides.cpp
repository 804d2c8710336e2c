/*
 * Stores the server environment chosen in the debugger and puts it over the settings. ofThisStart
 * holds the choice as read at the start, so a later commit changes only the preferences.
 * ApplyPersistedEnvironmentEarly must run before ApplyOfThisStart, which otherwise finds an empty
 * choice and changes nothing.
 */
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "sdk/core/PlatformUtils.h"

namespace server {
using engine::Preferences;

namespace {
std::string Application() {
  const std::string id = sdk::PlatformUtils::BundleId();
  return id.empty() ? "default" : id;
}
std::string EnvironmentKey() { return "io.morvik.nakama.debugger.environment." + Application(); }
std::string CustomKey() { return "io.morvik.nakama.debugger.customEnvironment." + Application(); }

struct Choice {
  std::string customEnvironment;  // wins over isDevelopment
  bool isDevelopment = false;
};
Choice ofThisStart;

Choice Persisted() {
  constexpr int development = static_cast<int>(NakamaEnvironment::Development);
  return {Preferences::GetText(CustomKey()), Preferences::GetInt(EnvironmentKey(), -1) == development};
}

// False if the build no longer has this environment.
bool Apply(const Choice& choice, NakamaSettingsAsset& settings) {
  // With neither a custom name nor Development, the settings stay as they are and the result is
  // still true.
  if (!choice.customEnvironment.empty()) {
    const auto isChosen = [&](const auto& custom) { return custom.name == choice.customEnvironment; };
    if (std::ranges::none_of(settings.customEnvironments, isChosen)) return false;
    settings.OverrideActiveCustomEnvironmentSilently(choice.customEnvironment);
  } else if (choice.isDevelopment) {
    settings.OverrideActiveCustomEnvironmentSilently("");
    settings.OverrideEnvironmentSilently(NakamaEnvironment::Development);
  }
  return true;
}
}  // namespace

void NakamaDebuggerEnvironmentOverrides::CommitFromDebugger(NakamaEnvironment environment) {
  Preferences::Delete(CustomKey());
  if (environment == NakamaEnvironment::Development) {
    Preferences::Set(EnvironmentKey(), static_cast<int>(environment));
  } else {
    // Other environments are not stored: without an entry, the settings keep their own
    // environment.
    Preferences::Delete(EnvironmentKey());
  }
}
void NakamaDebuggerEnvironmentOverrides::CommitCustomFromDebugger(const std::string& name) {
  // Each commit deletes the other kind of entry, so at most one choice is stored.
  Preferences::Delete(EnvironmentKey());
  name.empty() ? Preferences::Delete(CustomKey()) : Preferences::Set(CustomKey(), name);
}

void NakamaDebuggerEnvironmentOverrides::ApplyPersistedEnvironmentEarly() { ofThisStart = Persisted(); }

void NakamaDebuggerEnvironmentOverrides::ApplyOfThisStart(NakamaSettingsAsset& settings) {
  if (Apply(ofThisStart, settings)) return;
  // Deletes the stored name only if it is still the one that failed. If the debugger has replaced
  // "A" with "B" since the start, "B" stays for the next start.
  if (Persisted().customEnvironment == ofThisStart.customEnvironment) Preferences::Delete(CustomKey());
  ofThisStart = {};
}
void NakamaDebuggerEnvironmentOverrides::ApplyOfNextStart(NakamaSettingsAsset& settings) {
  // Ignores the result and deletes nothing: a name that the build lacks leaves these settings
  // unchanged.
  Apply(Persisted(), settings);
}

}  // namespace server
