#pragma once
#include <memory>
#include <string>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The id with which this device signs in. Main thread; empty when it is not known.
class NakamaDeviceId {
 public:
  static constexpr bool UsesDeviceBoundStickyId = false;  // it follows the player to his next device
  static std::string Get(const NakamaSettingsAsset& settings, IIdentityService& identity) {
    return Known(settings.useStickyId ? identity.GetStickyId() : identity.GetNonStickyId());
  }
  static std::string GetLegacy(const NakamaSettingsAsset& settings,
                               IIdentityService& identity) {  // of earlier releases
    return settings.useStickyId ? Known(identity.GetLegacyStickyId()) : "";
  }

 private:
  static std::string Known(const std::string& id) { return base::IsBlank(id) ? "" : id; }  // blanks are no id
};

struct MissingDeviceIdException : base::ArgumentError {
  MissingDeviceIdException(bool isSticky, const std::string& parameterName)
      : ArgumentError(isSticky ? "Sticky Device Id is missing" : "Non-sticky Device Id is missing", parameterName) {}
};

}  // namespace server
