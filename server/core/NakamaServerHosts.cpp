/*
 * Works out server addresses from a short label and brings older settings, which hold full URLs,
 * into that form. ApplyServerConfig is the way in: it migrates once where the version is old, then
 * Resolve writes the hosts anew on each call. Migration first infers the server name and the
 * custom prefix from the old hosts, then marks each host that the label cannot reproduce as a full
 * URL. That order matters, since Resolve overwrites every host without the mark.
 */
#include "server/core/NakamaServerHosts.h"

#include <algorithm>
#include <cctype>
#include <ranges>

#include "base/Letters.h"
#include "base/Text.h"

namespace server {
namespace {
using Hosts = NakamaServerHosts;
constexpr const char* productionDomain = "morvik-games.example";
constexpr const char* developmentDomain = "morvik-games-dev.example";
constexpr int currentVersion = 1;

std::string Trim(const std::string& text) { return std::string(base::Trim(text)); }
std::string HostOf(const std::string& label, const char* domain) {
  return base::Format("https://grpc.{}.{}:443", label, domain);
}

// Without a prefix of their own, custom environments hang on the server name.
std::string CustomPrefix(const NakamaSettingsAsset& settings) {
  const std::string prefix = Trim(settings.customEnvironmentPrefix);
  return prefix.empty() ? Trim(settings.serverName) : prefix;
}

// Whether the label is the prefix and something more.
bool IsKeyedUnder(const std::string& label, const std::string& prefix) {
  return !prefix.empty() && prefix.size() < label.size() && label.starts_with(base::ToLower(prefix));
}

// Empty for a foreign address and also for one of the other environment, so a production host in
// the development slot does not count as a match.
std::string LabelOf(const std::string& host, bool isDevelopment) {
  const auto parsed = Hosts::TryParse(host);
  return parsed && parsed->isDevelopment == isDevelopment ? parsed->label : "";
}

// ---- settings of earlier builds ----

bool HasServerConfig(const NakamaSettingsAsset& settings) {
  // A full URL flag counts even while its host is blank.
  const auto isSet = [](const auto& server) { return !Trim(server.host).empty() || server.useFullUrl; };
  return !Trim(settings.serverName).empty() || !Trim(settings.customEnvironmentPrefix).empty() ||
         isSet(settings.devServer) || isSet(settings.prodServer) ||
         std::ranges::any_of(settings.customEnvironments,
                             [&](const auto& custom) { return isSet(custom) || !Trim(custom.key).empty(); });
}

std::vector<std::string> UnkeyedLabels(const NakamaSettingsAsset& settings) {
  std::vector<std::string> labels;
  for (const auto& custom : settings.customEnvironments) {
    // Entries with a full URL or a key are settled already and must not influence what is inferred
    // from the rest.
    const std::string label = custom.useFullUrl || !Trim(custom.key).empty() ? "" : LabelOf(custom.host, true);
    if (!label.empty()) labels.push_back(label);
  }
  return labels;
}

std::string InferServerName(const NakamaSettingsAsset& settings) {
  // In order of preference: production, development, then custom environments. The first label
  // that is not empty becomes the server name.
  std::vector<std::string> labels = {
      settings.prodServer.useFullUrl ? "" : LabelOf(settings.prodServer.host, false),
      settings.devServer.useFullUrl ? "" : LabelOf(settings.devServer.host, true),
  };
  std::ranges::copy(UnkeyedLabels(settings), std::back_inserter(labels));
  const auto found = std::ranges::find_if(labels, [](const std::string& label) { return !label.empty(); });
  return found == labels.end() ? "" : *found;
}

// What the labels begin with, up to the last "-".
std::string InferCustomPrefix(const NakamaSettingsAsset& settings) {
  const std::vector<std::string> labels = UnkeyedLabels(settings);
  const auto isKeyed = [&](const std::string& label) { return IsKeyedUnder(label, settings.serverName); };
  // If each label already extends the server name, CustomPrefix falls back to that name and no
  // separate prefix is needed: with "tower", the label "tower-alice" simply gets the key "-alice".
  if (labels.empty() || std::ranges::all_of(labels, isKeyed)) return "";
  std::string common = labels.front();
  for (const std::string& label : labels) {
    // Shortens the common part to what it shares with each label in turn: "tower-alice" and
    // "tower-adam" leave "tower-a".
    common.erase(std::ranges::mismatch(common, label).in1, common.end());
  }
  // Cuts back to the last hyphen, so "tower-a" gives "tower-" and the keys stay whole words.
  // Without a hyphen, rfind gives npos, npos + 1 wraps to 0, and the prefix is empty.
  return common.substr(0, common.rfind('-') + 1);
}

void MigrateServer(NakamaEnvironmentDefinition& server, const char* name, bool isDevelopment,
                   const std::string& serverName, std::vector<std::string>& notes) {
  const std::string host = Trim(server.host);
  // A host with "<" in it is not kept as a full URL, so Resolve replaces it.
  if (server.useFullUrl || host.empty() || host.find('<') != std::string::npos) return;
  const std::string label = LabelOf(host, isDevelopment);
  // The label must not be empty: a foreign host and a blank server name would otherwise compare as
  // equal, and Resolve would wipe the host.
  if (!label.empty() && label == base::ToLower(Trim(serverName))) return;
  server.useFullUrl = true;
  notes.push_back(base::Format("{} keeps its full URL {}: it is not the {} host of the server name '{}'.", name,
                               server.host, name, serverName));
}

void MigrateCustom(NakamaCustomEnvironmentDefinition& custom, const std::string& prefix,
                   std::vector<std::string>& notes) {
  const std::string host = Trim(custom.host);
  if (custom.useFullUrl || !Trim(custom.key).empty() || host.empty() || host.find('<') != std::string::npos) return;
  const std::string label = LabelOf(host, true);
  if (IsKeyedUnder(label, prefix)) {
    // Only the rest after the prefix is stored: "tower-alice" under "tower-" gives "alice", and
    // Resolve joins the two again.
    custom.key = label.substr(prefix.size());
    return;
  }
  custom.useFullUrl = true;
  notes.push_back(
      base::Format("Custom environment '{}' keeps its full URL {}: it is not a development host starting with the "
                   "prefix '{}'.",
                   custom.name, custom.host, prefix));
}

std::vector<std::string> Migrate(NakamaSettingsAsset& settings) {
  std::vector<std::string> notes;
  // The server name has to be known first, because InferCustomPrefix compares the labels with it.
  // Names that are already filled in are kept.
  if (Trim(settings.serverName).empty()) settings.serverName = InferServerName(settings);
  if (Trim(settings.customEnvironmentPrefix).empty()) settings.customEnvironmentPrefix = InferCustomPrefix(settings);
  MigrateServer(settings.prodServer, "Production", false, settings.serverName, notes);
  MigrateServer(settings.devServer, "Development", true, settings.serverName, notes);
  for (auto& custom : settings.customEnvironments) MigrateCustom(custom, CustomPrefix(settings), notes);
  return notes;
}

void Resolve(NakamaSettingsAsset& settings) {
  const std::string label = Trim(settings.serverName), prefix = CustomPrefix(settings);
  if (!settings.devServer.useFullUrl) settings.devServer.host = label.empty() ? "" : Hosts::DevelopmentHostFor(label);
  if (!settings.prodServer.useFullUrl) settings.prodServer.host = label.empty() ? "" : Hosts::ProductionHostFor(label);
  for (auto& custom : settings.customEnvironments) {
    if (custom.useFullUrl) continue;
    const std::string key = Trim(custom.key);
    // Joined without a separator, so the hyphen has to be part of the prefix or the key. If either
    // is blank the host is emptied, and NakamaSettings then passes over this environment.
    custom.host = prefix.empty() || key.empty() ? "" : Hosts::DevelopmentHostFor(prefix + key);
  }
}
}  // namespace

std::string NakamaServerHosts::ProductionHostFor(const std::string& label) { return HostOf(label, productionDomain); }
std::string NakamaServerHosts::DevelopmentHostFor(const std::string& label) { return HostOf(label, developmentDomain); }

std::optional<NakamaServerHosts::Parsed> NakamaServerHosts::TryParse(const std::string& host) {
  std::string rest = base::ToLower(Trim(host));
  // The slash goes before the port, since an address may end in ":443/". One slash at most is
  // removed.
  if (rest.ends_with('/')) rest.pop_back();
  if (rest.ends_with(":443")) rest.erase(rest.size() - 4);
  constexpr std::string_view start = "https://grpc.";
  if (!rest.starts_with(start)) return std::nullopt;
  rest.erase(0, start.size());
  const std::size_t point = rest.find('.');
  // The label ends at the first point, so a label with a point in it leaves a domain that matches
  // neither known one. With no point at all the domain is empty and is refused as well.
  const std::string label = rest.substr(0, point);
  const std::string domain = point == std::string::npos ? "" : rest.substr(point + 1);
  const bool isPlain = std::ranges::all_of(label, [](unsigned char c) { return std::isalnum(c) || c == '-'; });
  if (label.empty() || !isPlain || (domain != productionDomain && domain != developmentDomain)) return std::nullopt;
  return Parsed{label, domain == developmentDomain};
}

// Label and domain are taken over from the game host, so the clock belongs to the same
// environment.
std::string NakamaServerHosts::GameTimeEndpointFor(const std::string& host) {
  const auto parsed = TryParse(host);
  if (!parsed) return "";
  return base::Format("https://public.{}.{}/v2/server_time", parsed->label,
                      parsed->isDevelopment ? developmentDomain : productionDomain);
}

std::vector<std::string> NakamaServerHosts::ApplyServerConfig(NakamaSettingsAsset& settings) {
  std::vector<std::string> notes;
  // Settings with nothing filled in keep their old version, so a configuration entered later in
  // the old form is still migrated.
  if (settings.serverConfigVersion < currentVersion && HasServerConfig(settings)) {
    notes = Migrate(settings);
    settings.serverConfigVersion = currentVersion;
  }
  Resolve(settings);
  return notes;
}

}  // namespace server
