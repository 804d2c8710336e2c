#pragma once
#include <memory>

#include "sdk/identity/IIdentityService.h"
#include "server/auth/INakamaAuthenticator.h"

namespace server {

// Signs in with a Google account, through the platform's Google Sign-In or Play Games. The identity service gets the
// token when the caller has none. The server takes tokens and codes by different calls: when it refuses one kind, the
// other is tried once.
class GoogleNakamaAuthenticator : public INakamaAuthenticator,
                                  public IPlatformAccountSource,
                                  public std::enable_shared_from_this<GoogleNakamaAuthenticator> {
 public:
  enum class Provider { SignIn, PlayGames };
  GoogleNakamaAuthenticator(Provider provider, std::shared_ptr<IIdentityService> identityService);

  std::string AuthenticatorId() const override { return IsSignIn() ? "GoogleSignIn" : "GooglePlayGames"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;
  base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs, Token token) override;

 private:
  bool IsSignIn() const { return provider_ == Provider::SignIn; }
  bool SendsCodes() const {
    return !IsSignIn() || GoogleSignInAuthConfig::TokenMode == GoogleSignInTokenMode::AuthCode;
  }
  const char* Name() const { return IsSignIn() ? "Google Sign-In" : "Google Play Games"; }
  std::string Tag() const { return AuthenticatorId() + "NakamaAuthenticator"; }
  AuthProviderType Type() const { return IsSignIn() ? AuthProviderType::GoogleSignIn : AuthProviderType::Google; }
  const Provider provider_;
  const std::shared_ptr<IIdentityService> identity_;
};

bool IsUserCancelled(const std::string& error);  // the player has closed the platform's sign-in

}  // namespace server
