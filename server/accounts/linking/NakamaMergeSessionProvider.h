#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/accounts/linking/NakamaLinkingHandler.h"
#include "server/core/session/AccountConflict.h"

namespace server {

// Signs in to the other account of a link conflict, without touching the player's own session: for a preview before the
// decision, and for the merge. Keeps the session as long as the conflict. Main thread.
class NakamaMergeSessionProvider : public std::enable_shared_from_this<NakamaMergeSessionProvider> {
 public:
  using Token = base::CancellationToken;
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  using Preview = AccountConflictIncomingPreview;
  NakamaMergeSessionProvider(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler);

  // Fails if `expected` is no longer the pending conflict. A null `expected` stands for the conflict of the running
  // merge, or for any conflict if no merge is running.
  base::SharedTask<Preview> PreviewConflictingAccountAsync(LinkInfo expected, Token token);
  void SetInFlightExpectedLinkInfo(LinkInfo info) { inFlightExpectedLinkInfo_ = std::move(info); }
  // Drops everything about the merge of this conflict. If a subscriber has begun the next merge already, that one goes
  // on.
  void EndMerge(const LinkInfo& conflict);
  // Returns the session for the merge. Null if the login does not lead to the account that the player was shown.
  base::SharedTask<SessionRef> ResolveMergeSessionAsync(Token token);
  void ClearSession();  // also forgets which account the player was shown

  // Returns true if the conflicts are about different accounts. A second try with the same login is the same conflict.
  static bool HasLinkConflictChanged(const LinkInfo& before, const LinkInfo& after);
  // Returns a text that is equal for conflicts about the same login; empty if it is unknown whose login it is.
  static std::string BuildLinkFingerprint(const LinkInfo& info);

  // ---- the steps; `fingerprint`: the text of BuildLinkFingerprint, "|" and the password ----
  SessionRef TryGetCachedPreviewSession(const std::string& fingerprint);  // drops a session of another conflict
  // An empty fingerprint keeps the present one.
  void SetPreviewSession(SessionRef session, const std::string& fingerprint);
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
  LinkInfo shown_;           // the conflict whose other account the player was shown
  std::string shownUserId_;  // the user id of that account
};

}  // namespace server
