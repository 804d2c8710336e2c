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

// Watches over the way out of an account: nobody leaves one to which he could not come back. Main thread.
class NakamaAccountLifecycle : public std::enable_shared_from_this<NakamaAccountLifecycle> {
 public:
  static constexpr std::int64_t AccountReadTimeout = 5000;                       // ms
  using FindAccountService = std::function<std::shared_ptr<IAccountService>()>;  // asked at each deletion
  NakamaAccountLifecycle(const AccountNeeds& needs, std::shared_ptr<NakamaLogout> logout,
                         FindAccountService findAccountService);

  base::SharedTask<LogoutResult> TryLogoutAsync(LogoutOptions options, base::CancellationToken token);
  base::SharedTask<DeleteAccountAndSignOutResult> DeleteAccountAndSignOutAsync(std::string expectedUserId,
                                                                               base::CancellationToken token);
  // The account of the session, within that time; none when it cannot be read or is not this user's.
  base::SharedTask<std::optional<Account>> TryReadAccountAsync(std::string expectedUserId,
                                                               base::CancellationToken token);

 private:
  // Why the player must not sign out now; none when he may.
  base::SharedTask<std::optional<LogoutStatus>> FindLogoutRefusalAsync(base::CancellationToken token);
  const AccountNeeds needs_;
  const std::shared_ptr<NakamaLogout> logout_;
  const std::shared_ptr<NakamaAccountDeletion> deletion_;
};

}  // namespace server
