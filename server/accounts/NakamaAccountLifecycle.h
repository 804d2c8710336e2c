#pragma once
#include <memory>
#include <optional>
#include <string>

#include "server/accounts/IAccountClient.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/core/LogoutResult.h"

namespace server {

// Watches over the way out of an account: nobody leaves one to which he could not come back. Main thread.
class NakamaAccountLifecycle : public std::enable_shared_from_this<NakamaAccountLifecycle> {
 public:
  struct Needs {
    std::shared_ptr<NakamaAuthenticationHandler> handler = {};
    std::shared_ptr<INakamaServer> server = {};
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
  };
  explicit NakamaAccountLifecycle(Needs needs) : needs_(std::move(needs)) {}

  // Why the player must not sign out now; none when he may.
  base::SharedTask<std::optional<LogoutStatus>> FindLogoutRefusalAsync(base::CancellationToken token);
  // The account of the session, within five seconds; none when it cannot be read or is not this user's.
  base::SharedTask<std::optional<Account>> TryReadAccountAsync(std::string expectedUserId,
                                                               base::CancellationToken token);

 private:
  const Needs needs_;
};

}  // namespace server
