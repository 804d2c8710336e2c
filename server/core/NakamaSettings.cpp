/*
 * Produces the settings the game runs with and picks the server environment from them. Load works
 * on a copy of the asset and changes it in a fixed order: hosts, server keys, the tester's stored
 * choice, then whatever Pretend has set, so that the later step wins. EnvironmentDefinition reads
 * the result. The two commit methods store a tester's choice in the preferences, where the next
 * Load finds it.
 */
#include "server/core/NakamaSettings.h"

#include <algorithm>

#include "base/Record.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "sdk/core/PlatformUtils.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NakamaServerHosts.h"

namespace server {
using engine::Preferences;

namespace {
std::string KeyOf(const char* what) {
  const std::string application = sdk::PlatformUtils::BundleId();
  // The application id is part of the key, so builds with different ids keep separate choices.
  return base::Format("io.morvik.nakama.debugger.{}.{}", what, application.empty() ? "default" : application);
}
std::string EnvironmentKey() { return KeyOf("environment"); }
std::string CustomKey() { return KeyOf("customEnvironment"); }

auto FindCustom(const NakamaSettingsAsset& settings, const std::string& name) {
  return std::ranges::find(settings.customEnvironments, name, &NakamaCustomEnvironmentDefinition::name);
}

void ApplyTestersChoice(NakamaSettingsAsset& settings) {
  if (Preferences::Has(CustomKey())) {
    const std::string name = Preferences::GetText(CustomKey());
    if (FindCustom(settings, name) != settings.customEnvironments.end()) {
      settings.activeCustomEnvironmentName = name;
    } else {
      // The stored environment is no longer in the settings. The choice is forgotten, and the
      // settings' own environment applies.
      Preferences::Delete(CustomKey());
    }
    return;
  }
  constexpr int development = static_cast<int>(NakamaEnvironment::Development);
  // With nothing stored, -1 matches no environment. Only Development is honoured; any other number
  // leaves the settings as they are.
  if (Preferences::GetInt(EnvironmentKey(), -1) != development) return;
  settings.activeCustomEnvironmentName.clear();
  settings.environment = NakamaEnvironment::Development;
}

struct Pretence {
  std::string host;
  std::function<void(NakamaSettingsAsset&)> change;
};
Pretence& Pretended() {
  static Pretence& pretence = *new Pretence;
  return pretence;
}

struct ServerKeys {
  std::string development, production;
  static const base::Record& Fields();
};
RECORD_FIELDS(ServerKeys, development, production)

void AddServerKeys(NakamaSettingsAsset& settings) {
  ServerKeys keys;
  try {
    // Read into a local record, so a failure halfway leaves the settings untouched.
    base::FromJson(engine::Files::ReadAsset("settings/ServerKeys.json"), keys);
  } catch (const std::exception&) {
    return;  // a build without keys
  }
  // A key written in the settings wins over the one from the file. Custom environments get none
  // here and need their own.
  if (settings.devServer.serverKey.empty()) settings.devServer.serverKey = keys.development;
  if (settings.prodServer.serverKey.empty()) settings.prodServer.serverKey = keys.production;
}
}  // namespace

std::shared_ptr<const NakamaSettingsAsset> NakamaSettings::Load() {
  const auto asset = sdk::SettingsAsset::Load<NakamaSettingsAsset>();
  if (!asset) return nullptr;
  // The loaded asset is shared and stays unchanged; migration and choices touch this copy alone.
  const auto settings = std::make_shared<NakamaSettingsAsset>(*asset);
  for (const std::string& note : NakamaServerHosts::ApplyServerConfig(*settings)) NakamaLogger::Server().Info(note);
  AddServerKeys(*settings);
  ApplyTestersChoice(*settings);
  if (!Pretended().host.empty()) {
    settings->activeCustomEnvironmentName = "pretended";
    // Added after ApplyServerConfig, so the host is neither migrated nor reported. The key must
    // not be empty, or EnvironmentDefinition would pass over this entry.
    settings->customEnvironments.push_back(
        {.name = "pretended", .host = Pretended().host, .serverKey = "stand-in", .useFullUrl = true});
  }
  // Runs last and can therefore override everything above.
  if (Pretended().change) Pretended().change(*settings);
  return settings;
}
void NakamaSettings::Pretend(const std::string& host, std::function<void(NakamaSettingsAsset&)> change) {
  Pretended() = {host, std::move(change)};
}

NakamaEnvironmentDefinition NakamaSettings::EnvironmentDefinition(const NakamaSettingsAsset& settings) {
  const auto custom = FindCustom(settings, settings.activeCustomEnvironmentName);
  const bool isActive = !settings.activeCustomEnvironmentName.empty() && custom != settings.customEnvironments.end();
  // A custom environment without a host or key cannot be used, so the choice falls back to the
  // regular environment.
  if (isActive && !custom->host.empty() && !custom->serverKey.empty()) {
    return {custom->host, custom->serverKey, custom->cloudProjectNumber, custom->useFullUrl};
  }
  return settings.environment == NakamaEnvironment::Production ? settings.prodServer : settings.devServer;
}

void NakamaSettings::CommitFromDebugger(NakamaEnvironment environment) {
  // The two stored choices exclude each other. ApplyTestersChoice looks at the custom name first,
  // so one left behind would hide the environment chosen here.
  Preferences::Delete(CustomKey());
  if (environment == NakamaEnvironment::Development) {
    Preferences::Set(EnvironmentKey(), static_cast<int>(environment));
  } else {
    // Nothing is stored for other environments: the next Load takes what the asset says.
    Preferences::Delete(EnvironmentKey());
  }
}
void NakamaSettings::CommitCustomFromDebugger(const std::string& name) {
  Preferences::Delete(EnvironmentKey());
  // An empty name clears the choice altogether.
  name.empty() ? Preferences::Delete(CustomKey()) : Preferences::Set(CustomKey(), name);
}

}  // namespace server
