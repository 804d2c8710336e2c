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

// Repeats attempts until there is a session, with growing pauses. If the device is offline, a pause lasts until it is
// online again, at most `authRetryMaxDelayMs`. Main thread only.
class AuthenticationRetryLoop : public std::enable_shared_from_this<AuthenticationRetryLoop> {
 public:
  using Token = base::CancellationToken;
  struct Needs {
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be null
    std::shared_ptr<AuthRetryFailureFunnel> failureFunnel = {};
    std::shared_ptr<NakamaReconnectRetryCoordinator> reconnectRetryCoordinator = {};
    std::function<void()> setInitFinished = {};  // called after the first failure, so that the game need not wait
  };
  explicit AuthenticationRetryLoop(Needs needs);

  enum class Work { DeviceAuthentication, SessionRefresh };
  // Fails with AuthRetriesExhaustedException after `maxAuthRetries` repetitions. Fails at once, with the original
  // error, if the token is cancelled, if the attempt has waited too long for an earlier sign-in of the device, or if
  // the server answers with `finalStatus`.
  using Attempt = std::function<base::SharedTask<SessionRef>()>;
  base::SharedTask<SessionRef> RunAsync(Work work, NakamaLoginType loginType, Attempt attempt, Token token,
                                        StatusCode finalStatus = StatusCode::OK);

 private:
  AuthRetriesExhaustedException GiveUp(Work work, const AttemptFailure& failure, int maxRetries) const;
  base::SharedTask<> WaitAfterBackOffAsync(Work work, int delayMs, Token token);
  const Needs needs_;
};

}  // namespace server
