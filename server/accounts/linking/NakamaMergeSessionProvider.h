#pragma once
#include <memory>
#include <string>

#include "server/accounts/linking/NakamaLinkingHandler.h"
#include "server/core/AccountConflict.h"

namespace server {

// Reaches the account on the other side of a link conflict, without touching the player's own session: for a look at it
// before anything is decided, and for the merge. Main thread.
class NakamaMergeSessionProvider : public std::enable_shared_from_this<NakamaMergeSessionProvider> {
 public:
  using Token = base::CancellationToken;
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  NakamaMergeSessionProvider(AccountNeeds needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler)
      : needs_(std::move(needs)), linkingHandler_(std::move(linkingHandler)) {}

  // Fails when that conflict is not the pending one any more.
  base::SharedTask<AccountConflictIncomingPreview> PreviewConflictingAccountAsync(LinkInfo expected, Token token);
  // None when the login does not lead to the account that the player was shown.
  base::SharedTask<SessionRef> ResolveMergeSessionAsync(Token token);
  void ClearSession();

  // Whether these are conflicts with different accounts. A second try with the same login is the same conflict.
  static bool HasLinkConflictChanged(const LinkInfo& before, const LinkInfo& after);

 private:
  base::SharedTask<SessionRef> GetSessionAsync(Token token);
  base::SharedTask<SessionRef> RefreshAsync(SessionRef session, Token token) const;
  base::SharedTask<SessionRef> SignInAsync(NakamaAuthenticatorInfo info, Token token) const;

  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  LinkInfo conflict_;  // to which these belong:
  SessionRef session_;
  std::string shownUserId_;
};

}  // namespace server
