#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/accounts/linking/NakamaLinkingHandler.h"
#include "server/core/session/AccountConflict.h"

namespace server {

// Reaches the account on the other side of a link conflict, without touching the player's own session: for a look at it
// before anything is decided, and for the merge. A session of it is kept as long as the conflict. Main thread.
class NakamaMergeSessionProvider : public std::enable_shared_from_this<NakamaMergeSessionProvider> {
 public:
  using Token = base::CancellationToken;
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  using Preview = AccountConflictIncomingPreview;
  NakamaMergeSessionProvider(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler);

  // Fails when that conflict is not the pending one any more. Without one, that of the merge in flight is meant.
  base::SharedTask<Preview> PreviewConflictingAccountAsync(LinkInfo expected, Token token);
  void SetInFlightExpectedLinkInfo(LinkInfo info) { inFlightExpectedLinkInfo_ = std::move(info); }
  // Nothing stays of the merge of this conflict. Whoever heard of its end may have begun the next one: that goes on.
  void EndMerge(const LinkInfo& conflict);
  // None when the login does not lead to the account that the player was shown.
  base::SharedTask<SessionRef> ResolveMergeSessionAsync(Token token);
  void ClearSession();  // and what the player was shown

  // Whether these are conflicts with different accounts. A second try with the same login is the same conflict.
  static bool HasLinkConflictChanged(const LinkInfo& before, const LinkInfo& after);
  static std::string BuildLinkFingerprint(const LinkInfo& info);  // empty when nobody can tell whose login it is

  // ---- the steps ----
  SessionRef TryGetCachedPreviewSession(const std::string& fingerprint);       // one of another conflict is forgotten
  void SetPreviewSession(SessionRef session, const std::string& fingerprint);  // without one: of the same conflict
  base::SharedTask<SessionRef> TryRefreshPreviewSessionAsync(SessionRef cached, Token token) const;
  base::SharedTask<SessionRef> AuthenticateWithPlatformForMergeAsync(Token token) const;

 private:
  base::SharedTask<Preview> PreviewConflictingAccountInternalAsync(Token token, LinkInfo expected);
  base::SharedTask<std::optional<Preview>> BuildIncomingPreviewAsync(SessionRef session, LinkInfo conflict, Token token,
                                                                     bool invalidateOnAuthFailure);
  void ForgetPreviewSession();
  base::SharedTask<SessionRef> SignInAsync(NakamaAuthenticatorInfo info, Token token) const;

  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  LinkInfo inFlightExpectedLinkInfo_;
  SessionRef previewMergeSession_;
  std::string previewLinkFingerprint_;
  LinkInfo shown_;  // the conflict for which the player has seen this account:
  std::string shownUserId_;
};

}  // namespace server
