#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "server/accounts/IAccountService.h"
#include "server/accounts/NakamaLogout.h"
#include "server/core/session/LogoutResult.h"

namespace server {
class NakamaAccountDeletion;

// Signs players out and deletes accounts. Refuses a sign-out if the player could not come back to the account, or if
// this cannot be checked, such as without a connection. LogoutOptions can switch this check off. Main thread.
class NakamaAccountLifecycle : public std::enable_shared_from_this<NakamaAccountLifecycle> {
 public:
  static constexpr std::int64_t AccountReadTimeout = 5000;                       // ms
  using FindAccountService = std::function<std::shared_ptr<IAccountService>()>;  // called at each deletion
  NakamaAccountLifecycle(const AccountNeeds& needs, std::shared_ptr<NakamaLogout> logout,
                         FindAccountService findAccountService);

  base::SharedTask<LogoutResult> TryLogoutAsync(LogoutOptions options, base::CancellationToken token);
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken token);
  // Reads the account of the session within AccountReadTimeout. Empty if it cannot be read, or if it is not this
  // user's.
  base::SharedTask<std::optional<Account>> TryReadAccountAsync(std::string expectedUserId,
                                                               base::CancellationToken token);

 private:
  // Returns the reason why the player must not sign out now. Empty if the player may.
  base::SharedTask<std::optional<LogoutStatus>> FindLogoutRefusalAsync(base::CancellationToken token);
  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLogout> logout_;
  const std::shared_ptr<NakamaAccountDeletion> deletion_;
};

}  // namespace server
