#pragma once
#include <memory>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaApiClient.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Signs this device in to its own account, which the server creates if there is none. It reads the device id each time:
// a sign-out may have changed it, and early in a launch it may be unknown. Main thread only.
class NakamaDeviceLogin {
 public:
  NakamaDeviceLogin(std::shared_ptr<const NakamaSettingsAsset> settings,
                    std::shared_ptr<sdk::IIdentityService> identityService);

  std::string DeviceId() const;  // throws MissingDeviceIdException if there is none
  // A new account gets the user id that PreferredIdStore proposes, if the client supports that.
  base::FreeTask<SessionRef> AuthenticateAsync(std::shared_ptr<INakamaApiClient> client,
                                               base::CancellationToken token = {}) const;

 private:
  const std::shared_ptr<sdk::IIdentityService> identityService_;
  const std::shared_ptr<const NakamaSettingsAsset> settings_;
};

}  // namespace server
