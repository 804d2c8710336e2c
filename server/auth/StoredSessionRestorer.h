#pragma once
#include <memory>
#include <string>

#include "base/Letters.h"
#include "server/auth/AuthenticationRetryLoop.h"
#include "server/auth/RolledBackSessionGuard.h"
#include "server/auth/SessionRefresher.h"

namespace server {

// The session that an earlier launch has stored, and its player. For the sign-in of this device, on the main thread:
//
//   LookBack -> TryRestoreStoredSessionAsync, if there is one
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
    // The player in SessionOwnerRecord. Differs from `storedUserId` if an older build has signed in another player.
    std::string recordedOwner = {};
    std::string discardedUserId = {};  // the player of a discarded session, see RolledBackSessionGuard; usually empty
    bool HasStored() const { return !base::IsBlank(storedToken) || !base::IsBlank(refreshToken); }
    bool IsFirst() const { return !HasStored() && recordedOwner.empty(); }  // true after a sign-out, too
  };
  std::shared_ptr<Launch> LookBack() const;

  // Returns the stored session if it does not expire soon, otherwise a new one for the refresh token. Null if the
  // server rejects this token. If an older build has stored the session, RolledBackSessionGuard may discard it, set
  // `launch->discardedUserId`, and return the session from `authenticateDevice` instead.
  using AuthenticateDevice = std::function<base::SharedTask<SessionRef>(Token token)>;
  base::SharedTask<SessionRef> TryRestoreStoredSessionAsync(std::shared_ptr<Launch> launch,
                                                            AuthenticateDevice authenticateDevice, Token token);

 private:
  base::SharedTask<SessionRef> RefreshAsync(std::string storedToken, std::string refreshToken, Token token);
  const Needs needs_;
};

}  // namespace server
