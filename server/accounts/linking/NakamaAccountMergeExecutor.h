#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Errors.h"
#include "server/accounts/linking/NakamaLinkingHandler.h"
#include "server/core/session/LinkOrMergeResult.h"

namespace server {

// Has the server merge two accounts, and signs the player in to the one that stays. Main thread.
//
// A merge whose answer is lost may have been done, and then the other account exists no more. So this goes on until it
// knows, also when the caller has stopped waiting; meanwhile the device signs in to nothing else. Whoever was told that
// it has failed is never merged afterwards.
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
    NakamaLoginType loginType = NakamaLoginType::Device;  // over which the two have met
    // Once the server has merged them. Kept until the merge is over, also when nothing has come of it.
    std::function<void(AccountMergeOption)> onMergeCompleted = [](AccountMergeOption) {};

    const SessionRef& Gone() const { return option == AccountMergeOption::KeepOther ? current : incoming; }
    const SessionRef& Stays() const { return option == AccountMergeOption::KeepOther ? incoming : current; }
  };
  // The merge may need the current session as long as the other one. Fails only when it is cancelled: without a new
  // session, the merge tries with the one that there is.
  base::SharedTask<> EnsureCurrentSessionFreshAsync(base::CancellationToken token) const;
  // Fails when the server refuses or nobody knows what has become of it. A token that is cancelled ends only the wait
  // for the server: once the accounts are one, the caller hears which has stayed.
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
