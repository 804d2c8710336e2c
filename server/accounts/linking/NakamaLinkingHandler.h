#pragma once
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"
#include "server/accounts/linking/LinkedProvidersService.h"
#include "server/accounts/linking/NakamaPlatformLinkInfoFetcher.h"

namespace server {

// Links logins to the player's account, and unlinks them. If a login leads to another account already, the handler
// keeps the conflict: the data for a sign-in to that account. A merge begins with it. Main thread.
class NakamaLinkingHandler : public std::enable_shared_from_this<NakamaLinkingHandler> {
 public:
  using Token = base::CancellationToken;
  NakamaLinkingHandler(const AccountNeeds& needs, std::shared_ptr<LinkedProvidersService> linkedProviders);

  // Failures are logged and returned as Fail or false. LinkAccountAsync and UnlinkAccountAsync are for logins of the
  // platform.
  base::SharedTask<LinkResult> LinkAccountAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<LinkResult> LinkEmailAccountAsync(std::string email, std::string password, Token token);
  // If `code` is empty, the server sends a code by e-mail, and the game asks the player for it before the task ends.
  base::SharedTask<LinkResult> LinkEmailAccountWithCodeAsync(std::string email, std::string code, Token token);
  base::SharedTask<bool> UnlinkAccountAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<bool> IsLinkedAsync(NakamaLoginType loginType, Token token);

  // The pending conflict, or null. The same object means the same conflict. A conflict has the password, but no code
  // and no single-use token, which the server has consumed. While a login is being linked, this is all data of that
  // login.
  using LinkInfo = std::shared_ptr<const NakamaAuthenticatorInfo>;
  LinkInfo LastLinkInfo() const { return lastLinkInfo_; }
  void ClearLastLinkInfo() { lastLinkInfo_ = nullptr; }
  void NormalizeLastLinkInfoForMerge(NakamaLoginType loginType);  // removes the consumed token from a new conflict
  static bool IsSingleUseToken(NakamaLoginType loginType);

  // Call it when another player is signed in, or none. Cancels and forgets what was begun for the former player. What
  // the new player has begun stays.
  void ResetSessionState();

  using OnAccountLinkedDelegate = void(LinkResult);
  using OnAccountUnlinkedDelegate = void(bool success);
  base::SharedEvent<OnAccountLinkedDelegate> OnAccountLinked{"OnAccountLinked"};
  base::SharedEvent<OnAccountUnlinkedDelegate> OnAccountUnlinked{"OnAccountUnlinked"};

  // ---- for callers outside this game ----
  // Unlinks the account's e-mail login. Our authenticator ignores `email`.
  base::SharedTask<bool> UnlinkEmailAccountAsync(std::string email, Token token);
  void SetLastLinkInfo(LinkInfo info);  // for the player who is signed in now

 private:
  using Authenticator = std::shared_ptr<INakamaAuthenticator>;
  Authenticator GetAuthenticator(NakamaLoginType loginType) const;
  Authenticator GetEmailCodeAuthenticator() const;
  bool SignedInPlayerChangedDuringFetch(NakamaLoginType loginType, const std::string& linkingUserId) const;
  base::SharedTask<LinkResult> LinkAsync(Authenticator by, NakamaAuthenticatorInfo info, Token token);
  base::SharedTask<bool> UnlinkAsync(Authenticator by, NakamaLoginType loginType, INakamaAuthenticator::Info info,
                                     const char* failed, Token token);
  LinkResult Fail(NakamaLoginType loginType, const AccountLinkFailure& failure);
  LinkResult RaiseAccountLinked(LinkResult result) const;
  bool RaiseAccountUnlinked(bool success) const;
  void FollowPlayer();

  const AccountNeeds needs_;
  const std::shared_ptr<LinkedProvidersService> linkedProviders_;
  std::string userId_;  // the player to whom lastLinkInfo_ and session_ belong
  LinkInfo lastLinkInfo_;
  base::CancellationSource session_;
};

}  // namespace server
