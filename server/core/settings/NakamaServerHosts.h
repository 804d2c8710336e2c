#pragma once
#include <optional>
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The addresses of the servers. A short label such as "tower" gives the address of each environment, unless the
// settings contain its full URL.
class NakamaServerHosts {
 public:
  struct Parsed {
    std::string label;
    bool isDevelopment = false;
  };
  static std::string ProductionHostFor(const std::string& label);
  static std::string DevelopmentHostFor(const std::string& label);
  // Returns the label of an address that one of the functions above returns; empty for any other address.
  static std::optional<Parsed> TryParse(const std::string& host);
  static std::string GameTimeEndpointFor(const std::string& host);  // the server's clock; empty for any other address

  // Returns the prefix for the labels of custom environments, the further servers in NakamaSettingsAsset:
  // `customPrefix`, or `serverName` if `customPrefix` is blank. With the prefix "tower", the environment with the `key`
  // "-qa" has the label "tower-qa".
  static std::string CustomPrefix(const std::string& serverName, const std::string& customPrefix);
  static void Resolve(NakamaSettingsAsset& settings);  // sets the addresses that are not full URLs
};

}  // namespace server
