#pragma once
#include <string>
#include <vector>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Settings of earlier builds contain the full URL of each server. This class derives the server name and the keys that
// produce the same addresses.
class NakamaServerConfigMigration {
 public:
  // Returns a line for each server whose URL cannot be derived and stays unchanged.
  static std::vector<std::string> Migrate(NakamaSettingsAsset& settings);
};

}  // namespace server
