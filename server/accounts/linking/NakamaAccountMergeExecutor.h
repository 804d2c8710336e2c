#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/accounts/linking/NakamaLinkingHandler.h"
#include "server/core/session/LinkOrMergeResult.h"

namespace server {

// Lets the server merge two accounts, and signs the player in to the one that stays. Main thread.
//
// If the answer to a merge is lost, the merge may have been done, and then one of the accounts no longer exists. So
// this class continues until it knows the outcome, even if the caller has stopped waiting. If the player moves to the
// other account, the device cannot sign in by its id until then, since that could create a new account.
class NakamaAccountMergeExecutor : public std::enable_shared_from_this<NakamaAccountMergeExecutor> {
 public:
  NakamaAccountMergeExecutor(const AccountNeeds& needs, std::shared_ptr<NakamaLinkingHandler> linkingHandler,
                             std::shared_ptr<LinkedProvidersService> linkedProviders)
      : needs_(needs.Checked()),
        linkingHandler_(base::Given(std::move(linkingHandler), "linkingHandler")),
        linkedProviders_(base::Given(std::move(linkedProviders), "linkedProviders")) {}

  struct Merge {
    AccountMergeOption option = AccountMergeOption::Cancel;  // KeepCurrent or KeepOther
    SessionRef current = {}, incoming = {};
    NakamaLoginType loginType = NakamaLoginType::Device;  // the login that belonged to the other account
    // Called at the end, if the server has merged the accounts. The objects that the callback captures live until the
    // outcome is known.
    std::function<void(AccountMergeOption)> onMergeCompleted = [](AccountMergeOption) {};

    const SessionRef& Gone() const { return option == AccountMergeOption::KeepOther ? current : incoming; }
    const SessionRef& Stays() const { return option == AccountMergeOption::KeepOther ? incoming : current; }
  };
  // Refreshes the current session, so that it stays valid as long as the new session of the other account. Fails only
  // if it is cancelled: without a new session, the merge uses the present one.
  base::SharedTask<> EnsureCurrentSessionFreshAsync(base::CancellationToken token) const;
  // Fails if the server refuses. Fails with base::TimeoutError if the outcome is still unknown after a minute: the
  // accounts may be merged then, or later. Cancelling the token ends the task only while it waits for the server to
  // merge. After the merge, the task always ends with the result, which says which account has stayed.
  base::SharedTask<AccountMergeResult> ExecuteMergeAsync(Merge merge, base::CancellationToken token);

 private:
  bool HasTakenOver(const Account& stays, const Merge& merge) const;
  base::SharedTask<> MergeAsync(Merge merge, base::CancellationToken wanted);
  base::SharedTask<AccountMergeResult> FinishAsync(Merge merge, base::SharedTask<> merging,
                                                   std::shared_ptr<void> block);
  base::SharedTask<AccountMergeResult> SwitchAsync(Merge merge, std::shared_ptr<void> block);
  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLinkingHandler> linkingHandler_;
  const std::shared_ptr<LinkedProvidersService> linkedProviders_;
};

}  // namespace server
