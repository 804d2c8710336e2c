#pragma once
#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

// For a build that has no login of the platform: the device's own account, and no way to link it.
class DeviceNakamaAuthenticator : public NakamaAuthenticatorBase {
 public:
  using NakamaAuthenticatorBase::NakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "Device"; }
  std::string LogTag() const override { return "DeviceNakamaAuthenticator"; }
  // Refuses a token of the platform: whoever has one wants his own account, not this device's.
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient, Token) override { co_return false; }
};

}  // namespace server
