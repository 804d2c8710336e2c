#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountClient.h"
#include "server/auth/INakamaApiClient.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// What a login provider needs. Which fields count depends on the login type; missing ones it gets itself where it can.
struct NakamaAuthenticatorInfo {
  NakamaLoginType LoginType = NakamaLoginType::Apple;
  std::string UserId = {};  // on the platform
  std::string Token = {};
  std::string Email = {}, Password = {};
  std::string VerificationCode = {};  // sent to that address

  static NakamaAuthenticatorInfo ForEmailPassword(std::string email, std::string password) {
    return {.LoginType = NakamaLoginType::EmailPassword, .Email = std::move(email), .Password = std::move(password)};
  }
  static NakamaAuthenticatorInfo ForEmailCode(std::string email, std::string code) {
    return {.LoginType = NakamaLoginType::EmailCode, .Email = std::move(email), .VerificationCode = std::move(code)};
  }
  static NakamaAuthenticatorInfo FromUserAuthInfo(const std::optional<UserAuthInfo>& info, NakamaLoginType loginType) {
    if (!info) return {.LoginType = loginType};
    return {.LoginType = loginType, .UserId = info->UserId, .Token = info->Token};
  }
};

// One way to sign in to the game's server. Main thread.
class INakamaAuthenticator {
 public:
  using Token = base::CancellationToken;
  using ApiClient = std::shared_ptr<INakamaApiClient>;
  using AccountClient = std::shared_ptr<IAccountClient>;

  virtual ~INakamaAuthenticator() = default;
  virtual std::string AuthenticatorId() const = 0;
  // In to the account of this device. The platform's authenticator does it at each start and recovery of the session.
  virtual base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info,
                                                         Token token = {}) = 0;
  virtual base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                 Token token = {}) = 0;
  using Info = std::optional<NakamaAuthenticatorInfo>;  // none for whatever is linked
  virtual base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token = {}) = 0;
  virtual base::SharedTask<bool> IsLinkedAsync(AccountClient client,
                                               Token token = {}) = 0;  // false when it cannot tell

  // For one that remembers whether it is linked: the player has changed, or a link of it is known from elsewhere.
  virtual void InvalidateLinkedCache() {}
  virtual void MarkLinked() {}
};

// Who is signed in on the device's platform, as far as a login provider can tell within that time; empty for nobody.
class IPlatformAccountSource {
 public:
  virtual ~IPlatformAccountSource() = default;
  virtual base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs,
                                                                      base::CancellationToken token = {}) = 0;
};

// The game asks the player for the code that he got by e-mail; empty when he gives up. Found in the service registry.
class IEmailCodeVerifier {
 public:
  virtual ~IEmailCodeVerifier() = default;
  virtual base::SharedTask<std::string> GetVerificationCodeAsync(std::string email,
                                                                 base::CancellationToken token = {}) = 0;
};

}  // namespace server
