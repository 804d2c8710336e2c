#pragma once
#include <functional>
#include <memory>
#include <string>

#include "server/accounts/linking/NakamaAccountMergeExecutor.h"
#include "server/accounts/linking/NakamaMergeSessionProvider.h"

namespace server {

// Merges the two accounts of a link conflict as `decide` chooses. Merges nothing if another player signs in, or another
// conflict replaces this one, before the merge begins. Refuses a second merge while one is running. Main thread.
class NakamaAccountMergeHandler : public std::enable_shared_from_this<NakamaAccountMergeHandler> {
 public:
  using Token = base::CancellationToken;
  using LinkInfo = NakamaLinkingHandler::LinkInfo;
  using Decision = std::function<base::SharedTask<AccountMergeOption>(std::string currentUserId, Token token)>;
  NakamaAccountMergeHandler(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler,
                            const std::shared_ptr<LinkedProvidersService>& linkedProviders);

  // Fails only if it is cancelled after the server was asked to merge: the outcome is then unknown.
  base::SharedTask<AccountMergeResult> RunMergeAsync(Decision decide, LinkInfo conflict, Token token);
  // Reads the other account, so that the player can see it before the decision.
  base::SharedTask<AccountConflictIncomingPreview> PreviewConflictingAccountAsync(LinkInfo conflict, Token token) {
    return sessions_->PreviewConflictingAccountAsync(std::move(conflict), std::move(token));
  }
  void ClearPreviewMergeSession() { sessions_->ClearSession(); }  // drops the session that a preview has left
  void ResetSessionState() { ClearPreviewMergeSession(); }        // call it for the next player

  // Raised when the accounts are merged, with the account that has stayed, even if the caller no longer waits. Raised
  // with Cancel if the merge was cancelled.
  using OnAccountMergedDelegate = void(AccountMergeOption);
  base::SharedEvent<OnAccountMergedDelegate> OnAccountMerged{"OnAccountMerged"};

 private:
  struct Attempt {
    LinkInfo conflict;
    std::string userId;          // the player who has begun it
    std::shared_ptr<void> call;  // prevents other attempts until it is destroyed or the accounts are merged
  };
  // The steps of an attempt, in this order.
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
