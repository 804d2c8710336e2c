#pragma once
#include <string>
#include <vector>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Settings of earlier builds have the full URL of each server. This finds the server name and the keys from which the
// same addresses follow.
class NakamaServerConfigMigration {
 public:
  // Gives one line for each server whose URL follows from nothing, and stays as it is.
  static std::vector<std::string> Migrate(NakamaSettingsAsset& settings);
};

}  // namespace server
