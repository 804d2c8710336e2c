#pragma once
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/auth/NakamaDeviceLogin.h"

namespace server {

// Base class of the built-in login providers. Signs in with the id of the device.
class NakamaAuthenticatorBase : public INakamaAuthenticator,
                                public std::enable_shared_from_this<NakamaAuthenticatorBase> {
 public:
  using Settings = std::shared_ptr<const NakamaSettingsAsset>;
  using Identity = std::shared_ptr<sdk::IIdentityService>;
  NakamaAuthenticatorBase(Settings settings, Identity identityService)
      : deviceLogin_(std::move(settings), std::move(identityService)) {}

  virtual std::string LogTag() const = 0;
  void TellDeviceId();  // logs the device id whenever it has changed; throws MissingDeviceIdException if there is none
  base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token) override;

 protected:
  // Calls the server. If the call throws, or the client is null, the task fails.
  template <class Client, class Call>
  static auto Ask(const std::shared_ptr<Client>& client, Call call) {
    return sdk::InvokeAsync([client, call = std::move(call)] { return call(*base::Given(client, "client")); });
  }

 private:
  const NakamaDeviceLogin deviceLogin_;
  std::string deviceId_;  // the id that was logged last
};

}  // namespace server
