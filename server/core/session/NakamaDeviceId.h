#pragma once
#include <memory>
#include <string>

#include "base/Errors.h"
#include "base/Letters.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// The id with which this device signs in: the sticky id, which survives a reinstallation, or another one, as the
// settings say. Empty if it is unknown. Main thread.
class NakamaDeviceId {
 public:
  static constexpr bool UsesDeviceBoundStickyId = false;  // false: a backup brings the sticky id to the next phone
  static std::string Get(const NakamaSettingsAsset& settings, sdk::IIdentityService& identity) {
    return Known(settings.useStickyId ? identity.GetStickyId() : identity.GetNonStickyId());
  }
  // Returns the id that earlier releases used.
  static std::string GetLegacy(const NakamaSettingsAsset& settings, sdk::IIdentityService& identity) {
    return settings.useStickyId ? Known(identity.GetLegacyStickyId()) : "";
  }

 private:
  static std::string Known(const std::string& id) { return base::IsBlank(id) ? "" : id; }  // a blank text is no id
};

struct MissingDeviceIdException : base::ArgumentError {
  MissingDeviceIdException(bool isSticky, const std::string& parameterName)
      : ArgumentError(isSticky ? "Sticky Device Id is missing" : "Non-sticky Device Id is missing", parameterName) {}
};

}  // namespace server
