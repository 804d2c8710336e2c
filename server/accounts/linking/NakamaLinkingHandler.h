#pragma once
#include <memory>
#include <string>

#include "server/accounts/AccountNeeds.h"
#include "server/accounts/linking/LinkedProvidersService.h"
#include "server/accounts/linking/NakamaPlatformLinkInfoFetcher.h"

namespace server {

// Links logins to the player's account, and takes them off again. A login that leads to another account already leaves
// a conflict behind: what is needed to sign in to that one. Whoever merges the two begins with it. Main thread.
class NakamaLinkingHandler : public std::enable_shared_from_this<NakamaLinkingHandler> {
 public:
  using Token = base::CancellationToken;
  NakamaLinkingHandler(const AccountNeeds& needs, std::shared_ptr<LinkedProvidersService> linkedProviders);

  // What goes wrong is logged and answered as Fail, or false. The first and the fourth are for logins of the platform.
  base::SharedTask<LinkResult> LinkAccountAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<LinkResult> LinkEmailAccountAsync(std::string email, std::string password, Token token);
  // Without a code one is sent, and the player is asked for it.
  base::SharedTask<LinkResult> LinkEmailAccountWithCodeAsync(std::string email, std::string code, Token token);
  base::SharedTask<bool> UnlinkAccountAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<bool> IsLinkedAsync(NakamaLoginType loginType, Token token);

  // The conflict; none when there is none. It is the same one as long as it is the same object. A password stays in it,
  // a code and the tokens that are good for one use do not.
  using LinkInfo = std::shared_ptr<const NakamaAuthenticatorInfo>;
  LinkInfo LastLinkInfo() const { return lastLinkInfo_; }
  void ClearLastLinkInfo() { lastLinkInfo_ = nullptr; }
  void NormalizeLastLinkInfoForMerge(NakamaLoginType loginType);  // drops such a token
  static bool IsSingleUseToken(NakamaLoginType loginType);

  // Another player is signed in, or none: ends and forgets what was begun for the one before. What the new one has
  // begun already stays.
  void ResetSessionState();

  using OnAccountLinkedDelegate = void(LinkResult);
  using OnAccountUnlinkedDelegate = void(bool success);
  base::SharedEvent<OnAccountLinkedDelegate> OnAccountLinked{"OnAccountLinked"};
  base::SharedEvent<OnAccountUnlinkedDelegate> OnAccountUnlinked{"OnAccountUnlinked"};

  // ---- for callers outside this game ----
  base::SharedTask<bool> UnlinkEmailAccountAsync(std::string email, Token token);  // without one, whichever it is
  void SetLastLinkInfo(LinkInfo info);                                             // of the player who is signed in now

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
  std::string userId_;  // whose these are:
  LinkInfo lastLinkInfo_;
  base::CancellationSource session_;
};

}  // namespace server
