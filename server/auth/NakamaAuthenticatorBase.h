#pragma once
#include "server/auth/INakamaAuthenticator.h"
#include "server/auth/NakamaDeviceLogin.h"

namespace server {

// What the client's own authenticators share: each can sign the device in.
class NakamaAuthenticatorBase : public INakamaAuthenticator,
                                public std::enable_shared_from_this<NakamaAuthenticatorBase> {
 public:
  using Settings = std::shared_ptr<const NakamaSettingsAsset>;
  using Identity = std::shared_ptr<IIdentityService>;
  NakamaAuthenticatorBase(Settings settings, Identity identityService)
      : deviceLogin_(std::move(settings), std::move(identityService)) {}

  virtual std::string LogTag() const = 0;
  void TellDeviceId();  // the log, each time it is another one; throws MissingDeviceIdException when there is none
  base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token) override;

 private:
  const NakamaDeviceLogin deviceLogin_;
  std::string deviceId_;  // the last one, as the log shows it
};

}  // namespace server
