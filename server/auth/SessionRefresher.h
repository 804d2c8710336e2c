#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/auth/NakamaSessionRecoveryCoordinator.h"
#include "server/core/INakamaServer.h"

namespace server {

// Gets a new session for a refresh token, for the start and for the recovery. The server may take each of them once:
// who asks with the same one gets the same session, which lies in the keychain before anybody has it. Main thread.
class SessionRefresher : public std::enable_shared_from_this<SessionRefresher> {
 public:
  SessionRefresher(std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions, std::shared_ptr<INakamaServer> server)
      : sessions_(std::move(sessions)), server_(std::move(server)) {}

  // The token ends only the wait: a session that comes later is there for whoever asks next, or for the next launch.
  base::SharedTask<SessionRef> RefreshAsync(std::string refreshToken, base::CancellationToken token);

 private:
  base::SharedTask<SessionRef> SendAsync(std::string refreshToken) const;

  const std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions_;
  const std::shared_ptr<INakamaServer> server_;
  std::string refreshToken_;               // the latest one, and the calls with it that are not answered yet:
  std::vector<base::AnySharedTask> late_;  // for these nobody waits any more
  base::SharedTask<SessionRef> sending_;
};

}  // namespace server
