/*
 * Converts between short labels and server addresses. Resolve builds the host of each server
 * without a full URL from the server name, or from prefix and key, and TryParse goes the other way
 * for migration and for the clock's address. Both directions share the two domains below, so an
 * address built from a plain label can be read back.
 */
#include "server/core/settings/NakamaServerHosts.h"

#include <algorithm>
#include <cctype>

#include "base/Letters.h"
#include "base/Text.h"

namespace server {
namespace {
constexpr const char* productionDomain = "morvik-games.example";
constexpr const char* developmentDomain = "morvik-games-dev.example";

std::string Trim(const std::string& text) { return std::string(base::Trim(text)); }
std::string HostOf(const std::string& label, const char* domain) {
  return base::Format("https://grpc.{}.{}:443", label, domain);
}

}  // namespace

std::string NakamaServerHosts::ProductionHostFor(const std::string& label) { return HostOf(label, productionDomain); }
std::string NakamaServerHosts::DevelopmentHostFor(const std::string& label) { return HostOf(label, developmentDomain); }

std::optional<NakamaServerHosts::Parsed> NakamaServerHosts::TryParse(const std::string& host) {
  std::string rest = base::ToLower(Trim(host));
  // The slash goes first, since the port is only found at the very end. Both are optional.
  if (rest.ends_with('/')) rest.pop_back();
  if (rest.ends_with(":443")) rest.erase(rest.size() - 4);
  constexpr std::string_view start = "https://grpc.";
  if (!rest.starts_with(start)) return std::nullopt;
  rest.erase(0, start.size());
  // The first point ends the label. Without one the domain is empty, and the address is rejected
  // below.
  const std::size_t point = rest.find('.');
  const std::string label = rest.substr(0, point);
  const std::string domain = point == std::string::npos ? "" : rest.substr(point + 1);
  // all_of is true for an empty label, hence the separate check below. The unsigned char matters
  // because std::isalnum is undefined for negative values.
  const bool isPlain = std::ranges::all_of(label, [](unsigned char c) { return std::isalnum(c) || c == '-'; });
  if (label.empty() || !isPlain || (domain != productionDomain && domain != developmentDomain)) return std::nullopt;
  return Parsed{label, domain == developmentDomain};
}

std::string NakamaServerHosts::GameTimeEndpointFor(const std::string& host) {
  const auto parsed = TryParse(host);
  if (!parsed) return "";
  return base::Format("https://public.{}.{}/v2/server_time", parsed->label,
                      parsed->isDevelopment ? developmentDomain : productionDomain);
}

std::string NakamaServerHosts::CustomPrefix(const std::string& serverName, const std::string& customPrefix) {
  const std::string prefix = Trim(customPrefix);
  return prefix.empty() ? Trim(serverName) : prefix;
}

void NakamaServerHosts::Resolve(NakamaSettingsAsset& settings) {
  const std::string label = Trim(settings.serverName),
                    prefix = CustomPrefix(settings.serverName, settings.customEnvironmentPrefix);
  // Without a server name the host becomes empty, not an address with a missing label.
  if (!settings.devServer.useFullUrl) settings.devServer.host = label.empty() ? "" : DevelopmentHostFor(label);
  if (!settings.prodServer.useFullUrl) settings.prodServer.host = label.empty() ? "" : ProductionHostFor(label);
  for (auto& custom : settings.customEnvironments) {
    if (custom.useFullUrl) continue;
    const std::string key = Trim(custom.key);
    // Prefix and key are joined without a separator: "qa-" and "anna" give "qa-anna", but "qa" and
    // "anna" give "qaanna". An empty host makes the environment incomplete, so
    // EnvironmentDefinition passes over it.
    custom.host = prefix.empty() || key.empty() ? "" : DevelopmentHostFor(prefix + key);
  }
}

}  // namespace server
