#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/accounts/linking/NakamaAccountMergeExecutor.h"
#include "server/accounts/linking/NakamaMergeSessionProvider.h"

namespace server {

// Merges the two accounts of a link conflict as somebody decides, and no others: when the player or the conflict
// changes on the way, nothing happens. One try at a time. Main thread.
class NakamaAccountMergeHandler : public std::enable_shared_from_this<NakamaAccountMergeHandler> {
 public:
  using Token = base::CancellationToken;
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  using Decision = std::function<base::SharedTask<AccountMergeOption>(std::string currentUserId, Token token)>;
  NakamaAccountMergeHandler(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler,
                            const std::shared_ptr<LinkedProvidersService>& linkedProviders);

  // Fails only when it is cancelled after the server was asked to merge: nobody knows then whether it has.
  base::SharedTask<AccountMergeResult> RunMergeAsync(Decision decide, LinkInfo conflict, Token token);
  // For the decision.
  base::SharedTask<AccountConflictIncomingPreview> PreviewConflictingAccountAsync(LinkInfo conflict, Token token) {
    return sessions_->PreviewConflictingAccountAsync(std::move(conflict), std::move(token));
  }
  void ClearPreviewMergeSession() { sessions_->ClearSession(); }  // what such a look has left
  void ResetSessionState() { ClearPreviewMergeSession(); }        // for the next player

  // The accounts are one, and which has stayed, also when nobody waits for the merge any more; or it was cancelled.
  using OnAccountMergedDelegate = void(AccountMergeOption);
  base::SharedEvent<OnAccountMergedDelegate> OnAccountMerged{"OnAccountMerged"};

 private:
  struct Attempt {
    LinkInfo conflict;
    std::string userId;          // whose it is
    std::shared_ptr<void> call;  // while it lives, no other begins
  };
  // One leads to the next.
  base::SharedTask<AccountMergeResult> RunMergeAttemptAsync(Decision decide, LinkInfo conflict, Token token);
  base::SharedTask<AccountMergeResult> SignInAndMergeAsync(Attempt attempt, AccountMergeOption option, Token token);
  base::SharedTask<AccountMergeResult> ExecuteMergeAsync(NakamaAccountMergeExecutor::Merge merge, Token token);

  base::SharedTask<AccountMergeOption> GetMergeDecisionAsync(Decision decide, Token token) const;
  void RaiseMergeCompleted(AccountMergeOption option);
  bool HasChanged(const Attempt& attempt) const;

  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  const std::shared_ptr<NakamaMergeSessionProvider> sessions_;
  const std::shared_ptr<NakamaAccountMergeExecutor> executor_;
  std::weak_ptr<void> attempt_;
};

}  // namespace server
