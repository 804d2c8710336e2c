/*
 * Replaces full server URLs by a server name, a prefix and keys where these give the same address
 * again. Migrate first infers a blank name and a blank prefix, then compares the servers with
 * them. Hosts stay unchanged here, but NakamaServerHosts::Resolve later overwrites those without
 * useFullUrl, so a server whose address cannot be derived gets that flag and a note.
 */
#include "server/core/settings/NakamaServerConfigMigration.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"
#include "server/core/settings/NakamaServerHosts.h"

namespace server {
namespace {
// No address, or a placeholder such as "<your server>".
bool IsUnconfigured(const std::string& host) { return base::IsBlank(host) || host.find('<') != std::string::npos; }

// Whether the label begins with the prefix and is longer.
bool IsKeyedUnder(const std::string& label, const std::string& prefix) {
  // The label comes from TryParse in lower case, so the prefix is lowered too. The label must be
  // longer, or its key would be empty.
  return !prefix.empty() && prefix.size() < label.size() && label.starts_with(base::ToLower(prefix));
}

std::string LabelOf(const std::string& host, bool isDevelopment) {
  const auto parsed = NakamaServerHosts::TryParse(host);
  return parsed && parsed->isDevelopment == isDevelopment ? parsed->label : "";
}

std::vector<std::string> UnkeyedLabels(const NakamaSettingsAsset& settings) {
  std::vector<std::string> labels;
  for (const auto& custom : settings.customEnvironments) {
    const std::string label = custom.useFullUrl || !base::IsBlank(custom.key) ? "" : LabelOf(custom.host, true);
    if (!label.empty()) labels.push_back(label);
  }
  return labels;
}

std::string InferServerName(const NakamaSettingsAsset& settings) {
  // The order is the preference: production, development, then the custom environments. Servers
  // with a full URL do not count.
  std::vector<std::string> labels = {
      settings.prodServer.useFullUrl ? "" : LabelOf(settings.prodServer.host, false),
      settings.devServer.useFullUrl ? "" : LabelOf(settings.devServer.host, true),
  };
  std::ranges::copy(UnkeyedLabels(settings), std::back_inserter(labels));
  const auto found = std::ranges::find_if(labels, [](const std::string& label) { return !label.empty(); });
  return found == labels.end() ? "" : *found;
}

// The common beginning of the labels, up to the last "-".
std::string InferCustomPrefix(const NakamaSettingsAsset& settings) {
  const std::vector<std::string> labels = UnkeyedLabels(settings);
  const auto isKeyed = [&](const std::string& label) { return IsKeyedUnder(label, settings.serverName); };
  // No prefix is needed if each label already extends the server name, which CustomPrefix uses in
  // place of a blank prefix.
  if (labels.empty() || std::ranges::all_of(labels, isKeyed)) return "";
  std::string common = labels.front();
  for (const std::string& label : labels) {
    // Cuts at the first difference: "qa-anna" and "qa-alex" leave "qa-a", which the last line
    // shortens to "qa-". Without a "-", rfind returns npos, and npos + 1 is 0, so the prefix is
    // empty.
    common.erase(std::ranges::mismatch(common, label).in1, common.end());
  }
  return common.substr(0, common.rfind('-') + 1);
}

void MigrateServer(NakamaEnvironmentDefinition& server, const char* name, bool isDevelopment,
                   const std::string& serverName, std::vector<std::string>& notes) {
  // An unconfigured host needs no note, since Resolve overwrites it anyway.
  if (server.useFullUrl || IsUnconfigured(server.host)) return;
  const std::string label = LabelOf(server.host, isDevelopment);
  if (!label.empty() && label == base::ToLower(std::string(base::Trim(serverName)))) return;
  // Stops Resolve from replacing this host by one made from the server name.
  server.useFullUrl = true;
  notes.push_back(base::Format("{} keeps its full URL {}: it is not the {} host of the server name '{}'.", name,
                               server.host, name, serverName));
}

void MigrateCustom(NakamaCustomEnvironmentDefinition& custom, const std::string& prefix,
                   std::vector<std::string>& notes) {
  if (custom.useFullUrl || !base::IsBlank(custom.key) || IsUnconfigured(custom.host)) return;
  const std::string label = LabelOf(custom.host, true);
  if (IsKeyedUnder(label, prefix)) {
    custom.key = label.substr(prefix.size());
    return;
  }
  custom.useFullUrl = true;
  notes.push_back(
      base::Format("Custom environment '{}' keeps its full URL {}: it is not a development host starting with the "
                   "prefix '{}'.",
                   custom.name, custom.host, prefix));
}
}  // namespace

std::vector<std::string> NakamaServerConfigMigration::Migrate(NakamaSettingsAsset& settings) {
  std::vector<std::string> notes;
  // The name must come first, because InferCustomPrefix compares the labels with it.
  if (base::IsBlank(settings.serverName)) settings.serverName = InferServerName(settings);
  if (base::IsBlank(settings.customEnvironmentPrefix)) settings.customEnvironmentPrefix = InferCustomPrefix(settings);
  MigrateServer(settings.prodServer, "Production", false, settings.serverName, notes);
  MigrateServer(settings.devServer, "Development", true, settings.serverName, notes);
  // Resolve joins this same prefix with the key, so a key cut off here gives the old label again.
  const std::string prefix = NakamaServerHosts::CustomPrefix(settings.serverName, settings.customEnvironmentPrefix);
  for (auto& custom : settings.customEnvironments) MigrateCustom(custom, prefix, notes);
  return notes;
}

}  // namespace server
