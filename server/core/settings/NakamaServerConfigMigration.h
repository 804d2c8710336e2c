#pragma once
#include <string>
#include <vector>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Settings of earlier builds contain the full URL of each server. From the labels in their host names, this class
// derives the server name, and the prefix and the keys of the custom environments: the labels "qa-anna" and "qa-ben"
// have the prefix "qa-" and the keys "anna" and "ben". NakamaServerHosts builds the same URLs from these values.
class NakamaServerConfigMigration {
 public:
  // Returns a line for each server whose URL cannot be derived and stays unchanged.
  static std::vector<std::string> Migrate(NakamaSettingsAsset& settings);
};

}  // namespace server
