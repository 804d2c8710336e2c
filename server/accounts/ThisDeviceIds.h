#pragma once
#include <set>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Returns every id by which an account may know this device. Main thread.
class ThisDeviceIds {
 public:
  static std::set<std::string> Collect(sdk::IIdentityService& identity, const NakamaSettingsAsset& settings);
};

}  // namespace server
