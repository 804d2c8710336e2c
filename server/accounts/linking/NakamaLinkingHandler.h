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
  NakamaLinkingHandler(AccountNeeds needs, std::shared_ptr<LinkedProvidersService> linkedProviders)
      : needs_(std::move(needs)), linkedProviders_(std::move(linkedProviders)) {}

  // What goes wrong is logged and answered as Fail, or false.
  base::SharedTask<LinkResult> LinkAccountAsync(NakamaLoginType loginType, Token token);  // of the platform
  base::SharedTask<LinkResult> LinkEmailAccountAsync(std::string email, std::string password, Token token);
  // Without a code one is sent, and the player is asked for it.
  base::SharedTask<LinkResult> LinkEmailAccountWithCodeAsync(std::string email, std::string code, Token token);
  base::SharedTask<bool> UnlinkAccountAsync(NakamaLoginType loginType, Token token);
  base::SharedTask<bool> IsLinkedAsync(NakamaLoginType loginType, Token token);

  // The conflict; none when there is none. It is the same one as long as it is the same object. A password stays in it,
  // tokens and codes do not: they are good for one use.
  using LinkInfo = std::shared_ptr<const NakamaAuthenticatorInfo>;
  LinkInfo LastLinkInfo() const { return lastLinkInfo_; }
  void ClearLastLinkInfo() { lastLinkInfo_ = nullptr; }
  void ResetSessionState();  // another player is signed in, or none

  base::SharedEvent<void(LinkResult)> OnAccountLinked{"OnAccountLinked"};
  base::SharedEvent<void(bool success)> OnAccountUnlinked{"OnAccountUnlinked"};

 private:
  using Authenticator = std::shared_ptr<INakamaAuthenticator>;
  Authenticator GetAuthenticator(NakamaLoginType loginType) const;
  base::SharedTask<LinkResult> LinkAsync(NakamaAuthenticatorInfo info, Token token);
  base::SharedTask<LinkResult> SendAsync(NakamaAuthenticatorInfo info, Token token);
  LinkResult Fail(NakamaLoginType loginType, const AccountLinkFailure& failure);
  LinkResult End(LinkResult result);

  const AccountNeeds needs_;
  const std::shared_ptr<LinkedProvidersService> linkedProviders_;
  LinkInfo lastLinkInfo_;
  base::CancellationSource session_;  // of the player for whom logins are linked
};

}  // namespace server
