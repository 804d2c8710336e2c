#pragma once
#include <optional>
#include <string>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Where the servers are. A short label such as "tower" gives the address of each environment, unless its full URL is
// written down.
class NakamaServerHosts {
 public:
  struct Parsed {
    std::string label;
    bool isDevelopment = false;
  };
  static std::string ProductionHostFor(const std::string& label);
  static std::string DevelopmentHostFor(const std::string& label);
  static std::optional<Parsed> TryParse(const std::string& host);   // none for any other address
  static std::string GameTimeEndpointFor(const std::string& host);  // the server's clock; empty for any other address

  // What the labels of custom environments begin with: the server name, unless there is a prefix of their own.
  static std::string CustomPrefix(const std::string& serverName, const std::string& customPrefix);
  static void Resolve(NakamaSettingsAsset& settings);  // fills the addresses that are no full URLs
};

}  // namespace server
