#pragma once
#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

struct GoogleAuthenticatorTexts;

// What both logins with a Google account share. The identity service gets the token when the caller has none. To the
// server both are the same account.
class GoogleNakamaAuthenticatorBase : public NakamaAuthenticatorBase, public IPlatformAccountSource {
 public:
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;
  static bool IsUserCancelled(const std::string& error);  // of the platform's sign-in

 protected:
  GoogleNakamaAuthenticatorBase(Settings settings, Identity identityService, AuthProviderType provider,
                                const GoogleAuthenticatorTexts& texts);

  // To sign in with. Throws base::InvalidOperation when the platform gives none.
  base::SharedTask<std::string> RefreshTokenAsync(Token token);
  // To link with, or how the link has ended without one.
  struct Fetched {
    std::string token = {};
    LinkResult otherwise = LinkResult::Fail;
  };
  base::SharedTask<Fetched> FetchTokenAsync(Token token);

  // The server takes tokens and codes by different calls: when it refuses one kind, the other is tried once.
  struct Link {
    base::SharedTask<> last;
    bool isFallback = false;
  };
  base::SharedTask<Link> SendLinkAsync(AccountClient client, std::string credential, bool asCode, const char* refused,
                                       Token token);

  const Identity identityService_;

 private:
  // Who gives up does not wait for the platform's panel to close.
  base::SharedTask<UserAuthInfoResult> AskPlatformAsync(Token token) const;

  const AuthProviderType provider_;
  const GoogleAuthenticatorTexts& texts_;
};

// Through Google Sign-In, whose credential is a token or a code, as GoogleSignInAuthConfig says.
class GoogleSignInNakamaAuthenticator : public GoogleNakamaAuthenticatorBase {
 public:
  GoogleSignInNakamaAuthenticator(Settings settings, Identity identityService);
  std::string AuthenticatorId() const override { return "GoogleSignIn"; }
  std::string LogTag() const override { return "GoogleSignInNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs, Token token) override;  // looks once

 private:
  base::SharedTask<SessionRef> AuthenticateWithConfiguredModeAsync(ApiClient client, std::string credential,
                                                                   Token token);
};

// Through Play Games, whose credential is a code. To sign in, no other kind is tried.
class GooglePlayGamesNakamaAuthenticator : public GoogleNakamaAuthenticatorBase {
 public:
  GooglePlayGamesNakamaAuthenticator(Settings settings, Identity identityService);
  std::string AuthenticatorId() const override { return "GooglePlayGames"; }
  std::string LogTag() const override { return "GooglePlayGamesNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs, Token token) override;
};

}  // namespace server
