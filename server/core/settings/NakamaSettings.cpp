/*
 * Builds the client's settings in layers, where a later layer can override an earlier one.
 * LoadWith copies the asset, resolves the addresses, fills in missing server keys and applies the
 * tester's choice. Load then adds what Pretend has stored; LoadAsOfNextStart leaves that out.
 */
#include "server/core/settings/NakamaSettings.h"

#include <map>

#include "base/Record.h"
#include "engine/platform/Files.h"
#include "sdk/core/SettingsAsset.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"

namespace server {
namespace {
struct Pretence {
  std::string host;
  std::function<void(NakamaSettingsAsset&)> change;
};
Pretence& Pretended() {
  // Never deleted, so it stays usable while other static objects are destroyed.
  static Pretence& pretence = *new Pretence;
  return pretence;
}

// {"production": "...", "development": "...", "custom": {"QA": "..."}}
struct ServerKeys {
  std::string development, production;
  std::map<std::string, std::string> custom;  // the keys are the names of the environments
  static const base::Record& Fields();
};
RECORD_FIELDS(ServerKeys, development, production, custom)

void AddServerKeys(NakamaSettingsAsset& settings) {
  ServerKeys keys;
  try {
    base::FromJson(engine::Files::ReadAsset("settings/ServerKeys.json"), keys);
  } catch (const std::exception&) {
    return;  // a build without keys
  }
  // A key in the settings themselves wins over the one from the file.
  const auto add = [](std::string& own, const std::string& key) {
    if (own.empty()) own = key;
  };
  add(settings.devServer.serverKey, keys.development);
  add(settings.prodServer.serverKey, keys.production);
  // For an unlisted name, operator[] adds an empty key, which changes nothing here.
  for (auto& environment : settings.customEnvironments) add(environment.serverKey, keys.custom[environment.name]);
}

template <class ApplyChoice>
std::shared_ptr<NakamaSettingsAsset> LoadWith(ApplyChoice applyChoice) {
  const auto asset = sdk::SettingsAsset::Load<NakamaSettingsAsset>();
  if (!asset) return nullptr;
  // Works on a copy, so that keys and choices do not get into the loaded asset.
  const auto settings = std::make_shared<NakamaSettingsAsset>(*asset);
  settings->ApplyServerConfig();
  AddServerKeys(*settings);
  applyChoice(*settings);
  return settings;
}
}  // namespace

std::shared_ptr<const NakamaSettingsAsset> NakamaSettings::Load() {
  const auto settings = LoadWith(NakamaDebuggerEnvironmentOverrides::ApplyOfThisStart);
  if (!settings) return nullptr;
  // Comes after the tester's choice in order to replace it. The addresses are already resolved, so
  // the host is given in full, and the server key must not be empty, or IsEmpty would rule this
  // environment out.
  if (!Pretended().host.empty()) {
    settings->activeCustomEnvironmentName = "pretended";
    settings->customEnvironments.push_back(
        {.name = "pretended", .host = Pretended().host, .serverKey = "stand-in", .useFullUrl = true});
  }
  if (Pretended().change) Pretended().change(*settings);
  return settings;
}
std::shared_ptr<const NakamaSettingsAsset> NakamaSettings::LoadAsOfNextStart() {
  return LoadWith(NakamaDebuggerEnvironmentOverrides::ApplyOfNextStart);
}

void NakamaSettings::Pretend(const std::string& host, std::function<void(NakamaSettingsAsset&)> change) {
  Pretended() = {host, std::move(change)};
}

}  // namespace server
