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

  // The label of a custom environment is a prefix and the environment's key. Returns this prefix: `customPrefix`, or
  // `serverName` if `customPrefix` is blank.
  static std::string CustomPrefix(const std::string& serverName, const std::string& customPrefix);
  static void Resolve(NakamaSettingsAsset& settings);  // sets the addresses that are not full URLs
};

}  // namespace server
