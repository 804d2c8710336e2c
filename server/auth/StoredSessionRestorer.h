#pragma once
#include <memory>
#include <string>

#include "base/Letters.h"
#include "server/auth/AuthenticationRetryLoop.h"
#include "server/auth/RolledBackSessionGuard.h"
#include "server/auth/SessionRefresher.h"

namespace server {

// The session that an earlier launch has left in the keychain, and whose it is. For the sign-in of this device, main
// thread:
//
//   LookBack -> TryRestoreStoredSessionAsync, when there is one
class StoredSessionRestorer : public std::enable_shared_from_this<StoredSessionRestorer> {
 public:
  using Token = base::CancellationToken;
  struct Needs {
    std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions = {};
    std::shared_ptr<RolledBackSessionGuard> rolledBackSessionGuard = {};
    std::shared_ptr<AuthenticationRetryLoop> retryLoop = {};
    std::shared_ptr<SessionRefresher> refresher = {};
    std::shared_ptr<INakamaServer> server = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
  };
  explicit StoredSessionRestorer(Needs needs) : needs_(std::move(needs)) {}

  struct Launch {
    std::string storedToken = {}, refreshToken = {};
    std::string storedUserId = {};
    std::string recordedOwner = {};    // whose tokens they should be
    std::string discardedUserId = {};  // whose session was given up as one of a rolled-back build
    bool HasStored() const { return !base::IsBlank(storedToken) || !base::IsBlank(refreshToken); }
    bool IsFirst() const { return !HasStored() && discardedUserId.empty(); }
  };
  std::shared_ptr<Launch> LookBack() const;

  // As it is when it is good for a while yet, or a new one for the refresh token; none when the server does not take
  // that any more. Notes in the launch when it discards one.
  using AuthenticateDevice = std::function<base::SharedTask<SessionRef>(Token token)>;
  base::SharedTask<SessionRef> TryRestoreStoredSessionAsync(std::shared_ptr<Launch> launch,
                                                            AuthenticateDevice authenticateDevice, Token token);

 private:
  base::SharedTask<SessionRef> RefreshAsync(std::string storedToken, std::string refreshToken, Token token);
  const Needs needs_;
};

}  // namespace server
