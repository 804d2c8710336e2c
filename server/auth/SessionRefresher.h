#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/auth/NakamaSessionRecoveryCoordinator.h"
#include "server/core/INakamaServer.h"

namespace server {

// Gets a new session for a refresh token, for the start and the recovery. The server may accept each token only once:
// callers with the same token get the same session. A new refresh token is in the keychain before they get the session.
// Main thread only.
class SessionRefresher : public std::enable_shared_from_this<SessionRefresher> {
 public:
  SessionRefresher(std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions, std::shared_ptr<INakamaServer> server)
      : sessions_(std::move(sessions)), server_(std::move(server)) {}

  // `token` cancels only the wait: the request continues, and its session is kept for the next caller or launch. Fails
  // as Unauthenticated if the server rejects the refresh token, or if the account no longer exists.
  base::SharedTask<SessionRef> RefreshAsync(std::string refreshToken, base::CancellationToken token);

 private:
  base::FreeTask<SessionRef> SendAsync(std::string refreshToken) const;

  const std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions_;
  const std::shared_ptr<INakamaServer> server_;
  std::string refreshToken_;               // the latest token
  std::vector<base::AnySharedTask> late_;  // earlier calls with this token that took too long for a caller
  base::SharedTask<SessionRef> sending_;   // the latest call with this token
};

}  // namespace server
