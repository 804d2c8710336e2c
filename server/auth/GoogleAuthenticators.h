#pragma once
#include "server/auth/NakamaAuthenticatorBase.h"

namespace server {

struct GoogleAuthenticatorTexts;

// The common part of both Google logins. If the caller has no token, the identity service provides it. For the server
// both logins are the same account.
class GoogleNakamaAuthenticatorBase : public NakamaAuthenticatorBase, public IPlatformAccountSource {
 public:
  base::SharedTask<bool> UnlinkAsync(AccountClient client, Info info, Token token) override;
  base::SharedTask<bool> IsLinkedAsync(AccountClient client, Token token) override;
  static bool IsUserCancelled(const std::string& error);  // true if the player has closed the sign-in

 protected:
  GoogleNakamaAuthenticatorBase(Settings settings, Identity identityService, sdk::AuthProviderType provider,
                                const GoogleAuthenticatorTexts& texts);

  // The token for signing in. Throws base::InvalidOperation if there is none.
  base::SharedTask<std::string> RefreshTokenAsync(Token token);
  // The result of FetchTokenAsync, which gets the token for linking.
  struct Fetched {
    std::string token = {};                   // empty if there is none
    LinkResult otherwise = LinkResult::Fail;  // if there is no token: the result with which the link ends
  };
  base::SharedTask<Fetched> FetchTokenAsync(Token token);

  // The server has separate calls for tokens and codes. If it rejects one kind, the other is tried once.
  struct Link {
    base::SharedTask<> last;
    bool isFallback = false;
  };
  base::SharedTask<Link> SendLinkAsync(AccountClient client, std::string credential, bool asCode, const char* refused,
                                       Token token);

  const Identity identityService_;

 private:
  // Cancelling does not wait until the platform's panel has closed.
  base::SharedTask<sdk::UserAuthInfoResult> AskPlatformAsync(Token token) const;

  const sdk::AuthProviderType provider_;
  const GoogleAuthenticatorTexts& texts_;
};

// Uses Google Sign-In. Its credential is a token or a code, see GoogleSignInAuthConfig.
class GoogleSignInNakamaAuthenticator : public GoogleNakamaAuthenticatorBase {
 public:
  GoogleSignInNakamaAuthenticator(Settings settings, Identity identityService);
  std::string AuthenticatorId() const override { return "GoogleSignIn"; }
  std::string LogTag() const override { return "GoogleSignInNakamaAuthenticator"; }
  base::SharedTask<SessionRef> AuthenticateAsync(ApiClient client, NakamaAuthenticatorInfo info, Token token) override;
  base::SharedTask<LinkResult> LinkAsync(AccountClient client, NakamaAuthenticatorInfo info, Token token) override;
  // Checks once, without waiting for `budgetMs`.
  base::SharedTask<std::string> GetCurrentPlatformUserIdAsync(int budgetMs, Token token) override;

 private:
  base::SharedTask<SessionRef> AuthenticateWithConfiguredModeAsync(ApiClient client, std::string credential,
                                                                   Token token);
};

// Uses Play Games, whose credential is a code. Signing in tries no other kind.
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
