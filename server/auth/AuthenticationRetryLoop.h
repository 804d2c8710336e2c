#pragma once
#include <functional>
#include <memory>

#include "base/SharedTask.h"
#include "server/auth/AuthRetryFailureFunnel.h"
#include "server/auth/NakamaReconnectRetryCoordinator.h"
#include "server/core/calls/RpcStatus.h"
#include "server/core/session/Session.h"
#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

// Tries to get a session until there is one, with longer and longer pauses, and while the device is offline not before
// it is back. Main thread.
class AuthenticationRetryLoop : public std::enable_shared_from_this<AuthenticationRetryLoop> {
 public:
  using Token = base::CancellationToken;
  struct Needs {
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be missing
    std::shared_ptr<AuthRetryFailureFunnel> failureFunnel = {};
    std::shared_ptr<NakamaReconnectRetryCoordinator> reconnectRetryCoordinator = {};
    std::function<void()> setInitFinished = {};  // nobody has to wait after the first failure
  };
  explicit AuthenticationRetryLoop(Needs needs);

  enum class Work { DeviceAuthentication, SessionRefresh };
  // Fails with AuthRetriesExhaustedException in the end; with the failure itself when the token is cancelled, when an
  // earlier sign-in of the device does not end, and when the server answers with `finalStatus`.
  using Attempt = std::function<base::SharedTask<SessionRef>()>;
  base::SharedTask<SessionRef> RunAsync(Work work, NakamaLoginType loginType, Attempt attempt, Token token,
                                        StatusCode finalStatus = StatusCode::OK);

 private:
  AuthRetriesExhaustedException GiveUp(Work work, const AttemptFailure& failure, int maxRetries) const;
  base::SharedTask<> WaitAfterBackOffAsync(Work work, int delayMs, Token token);
  const Needs needs_;
};

}  // namespace server
