#pragma once
#include <memory>
#include <optional>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/accounts/IAccountClient.h"
#include "server/auth/INakamaApiClient.h"
#include "server/core/session/NakamaLoginType.h"

namespace server {

// The input of a login provider. The login type decides which fields are used. The provider gets missing ones itself if
// it can.
struct NakamaAuthenticatorInfo {
  NakamaLoginType LoginType = NakamaLoginType::Apple;
  std::string UserId = {};  // the platform's user id
  std::string Token = {};
  std::string Email = {}, Password = {};
  std::string VerificationCode = {};  // the code that was sent to `Email`

  static NakamaAuthenticatorInfo ForEmailPassword(std::string email, std::string password) {
    return {.LoginType = NakamaLoginType::EmailPassword, .Email = std::move(email), .Password = std::move(password)};
  }
  static NakamaAuthenticatorInfo ForEmailCode(std::string email, std::string code) {
    return {.LoginType = NakamaLoginType::EmailCode, .Email = std::move(email), .VerificationCode = std::move(code)};
  }
  static NakamaAuthenticatorInfo FromUserAuthInfo(const std::optional<sdk::UserAuthInfo>& info,
                                                  NakamaLoginType loginType) {
    if (!info) return {.LoginType = loginType};
    return {.LoginType = loginType, .UserId = info->UserId, .Token = info->Token};
  }
};

// One way to sign in to the game's server. Main thread only.
class INakamaAuthenticator {
 public:
  using Token = base::CancellationToken;
  using ApiClient = std::shared_ptr<INakamaApiClient>;
  using AccountClient = std::shared_ptr<IAccountClient>;

  virtual ~INakamaAuthenticator() = default;
  virtual std::string AuthenticatorId() const = 0;
  // Signs in to this device's account. NakamaAuthenticationHandler calls it if no stored session can be used.
  virtual base::SharedTask<SessionRef> AuthenticateAsyncWithDeviceId(ApiClient client, Token token = {}) = 0;
  virtual base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info,
                                                         Token token = {}) = 0;
  virtual base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info,
                                                 Token token = {}) = 0;
  using Info = std::optional<NakamaAuthenticatorInfo>;  // may be empty: the built-in providers ignore it
  virtual base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token = {}) = 0;
  virtual base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token = {}) = 0;  // false if unknown

  // For providers that cache whether they are linked. Call InvalidateLinkedCache when the player has changed, and
  // MarkLinked when a link is known.
  virtual void InvalidateLinkedCache() {}
  virtual void MarkLinked() {}
};

// Implemented by login providers that know which account is signed in on the device's platform. Returns this account,
// or an empty text if none is found within `budgetMs`.
class IPlatformAccountSource {
 public:
  virtual ~IPlatformAccountSource() = default;
  virtual base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs,
                                                                      base::CancellationToken token = {}) = 0;
};

// Asks the player for the code from the e-mail. Returns an empty text if the player gives up. Implemented by the game,
// and registered in the service registry.
class IEmailCodeVerifier {
 public:
  virtual ~IEmailCodeVerifier() = default;
  virtual base::SharedTask<std::string> GetVerificationCodeAsync(std::string email,
                                                                 base::CancellationToken token = {}) = 0;
};

}  // namespace server
