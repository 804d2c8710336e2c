#pragma once
#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

// Signs in to the device's own account. Linking this account to a login always fails. For builds without a login of the
// platform; this build has one, and does not use the class.
class DeviceNakamaAuthenticator : public NakamaAuthenticatorBase {
 public:
  using NakamaAuthenticatorBase::NakamaAuthenticatorBase;
  std::string AuthenticatorId() const override { return "Device"; }
  std::string LogTag() const override { return "DeviceNakamaAuthenticator"; }
  // Throws if `info` has a token of the platform: the caller then wants the account that is linked to the platform's
  // login, and this class only signs in to the device's own account.
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient, Token) override { co_return false; }
};

}  // namespace server
