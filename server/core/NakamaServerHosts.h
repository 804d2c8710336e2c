#pragma once
#include <optional>
#include <string>
#include <vector>

#include "server/core/NakamaSettingsAsset.h"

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

  // Fills the addresses of the settings, after it has brought them into today's form: those of earlier builds have full
  // URLs only. Gives one line for each that stays as it is.
  static std::vector<std::string> ApplyServerConfig(NakamaSettingsAsset& settings);
};

}  // namespace server
