#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>

#include "game/accounts/linkanddelete/AccountLinkOutcome.h"
#include "game/accounts/linkanddelete/IAccountLinkApi.h"

namespace game {

// Links a login to the player's account, so that the account is not lost with this device. Links one login at a time:
// further calls return InProgress. Thread-safe.
class AccountLinker : public std::enable_shared_from_this<AccountLinker> {
 public:
  using Conflicts = IAccountLinkApi::Conflicts;
  // If the login belongs to another account, `resolver` decides which account stays. If it is null, the resolver that
  // the server settings name decides.
  AccountLinker(std::shared_ptr<IAccountLinkApi> api, Conflicts resolver, std::optional<double> timeoutSeconds = {});

  // The call itself throws for logins by e-mail: use the functions below for them.
  base::SharedTask<AccountLinkOutcome> LinkAsync(server::NakamaLoginType loginType, base::CancellationToken token = {});
  base::SharedTask<AccountLinkOutcome> LinkEmailPasswordAsync(std::string email, std::string password,
                                                              base::CancellationToken token = {});
  base::SharedTask<AccountLinkOutcome> LinkEmailCodeAsync(std::string email, base::CancellationToken token = {});
  bool IsLinking() const { return linking_; }

 private:
  using Link = std::function<IAccountLinkApi::Linking(base::CancellationToken)>;
  base::SharedTask<AccountLinkOutcome> RunAsync(server::NakamaLoginType loginType, Link link,
                                                base::CancellationToken token);
  base::SharedTask<AccountLinkOutcome> TryAsync(server::NakamaLoginType loginType, Link link,
                                                base::CancellationToken token, base::CancellationSource limit);
  base::SharedTask<std::optional<AccountLinkOutcome>> CheckEligibilityAsync(server::NakamaLoginType loginType,
                                                                            base::CancellationToken token);

  const std::shared_ptr<IAccountLinkApi> api_;
  const Conflicts resolver_;
  const std::optional<double> timeout_;
  std::atomic<bool> linking_ = false;
};

}  // namespace game
