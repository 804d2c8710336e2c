#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "sdk/identity/IIdentityService.h"
#include "server/accounts/legacy/LegacyAccountMigration.h"
#include "server/auth/DeviceAuthOperations.h"
#include "server/auth/INakamaAuthenticator.h"
#include "server/auth/SessionRefresher.h"
#include "server/core/tracking/NakamaTrackerRegistry.h"
#include "server/profiles/IPlayerProfileService.h"

namespace server {

// What the recovery needs from the authentication handler. Main thread only.
class INakamaSessionRecoveryHost {
 public:
  virtual ~INakamaSessionRecoveryHost() = default;
  virtual base::CancellationToken GetInitializeLifetimeToken() const = 0;  // cancelled at the next sign-out
  virtual base::SharedTask<> AuthLoopTask() const = 0;                     // the running sign-in of the device, or null
  // Null while the device id is unknown.
  virtual std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator() const = 0;
  virtual std::shared_ptr<INakamaApiClient> GetApiClient() const = 0;  // throws InvalidOperation until it is ready
  virtual base::SharedTask<> AnnounceRecoveredAsync(SessionRef session) = 0;  // ends when the game knows the player
  virtual void Logout(bool resetDeviceIdentity = false) = 0;
};

// The result of a recovery. It may have neither a session nor a failure if a sign-out, a deletion or a change of the
// account has ended the recovery.
struct SessionRecoveryOutcome {
  SessionRef Session = {};
  bool UserChanged = false;
  std::string FailureReason = {};
  SessionRecoveryDebugPath DebugPath = SessionRecoveryDebugPath::Skipped;

  static SessionRecoveryOutcome Failed(const std::string& reason) {
    return {.FailureReason = reason.empty() ? "Session recovery failed" : reason,
            .DebugPath = SessionRecoveryDebugPath::Failed};
  }
};

// Replaces a session that the server rejects: by its refresh token, or, if the server rejects that too, by signing the
// device in again. The game is told only if the player has changed.
class NakamaSessionRecoveryFlow : public std::enable_shared_from_this<NakamaSessionRecoveryFlow> {
 public:
  using Token = base::CancellationToken;
  using Host = std::shared_ptr<INakamaSessionRecoveryHost>;
  struct Needs {
    std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions = {};
    std::shared_ptr<SessionRefresher> refresher = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::shared_ptr<IPlayerProfileService> playerProfileService = {};  // may be null
    std::shared_ptr<DeviceAuthOperations> deviceAuth = {};
    std::shared_ptr<LegacyAccountMigration> legacyMigration = {};
  };
  explicit NakamaSessionRecoveryFlow(Needs needs) : needs_(std::move(needs)) {}

  // Implements ISessionRecovery: returns null if there is no new session. Thread-safe; the work runs on the main
  // thread.
  base::SharedTask<SessionRef> EnsureFreshSessionAsync(Host host, Token token);
  // Calls `start` with `expected->Token` if `expected` is the current session. Returns whether `expected` was the
  // current session before the call and still is after it.
  bool TryStartSessionReplay(const SessionRef& expected, const std::function<void(const std::string& token)>& start);

  // Raised with the FailureReason of each recovery that has failed, on any thread.
  using OnSessionRecoveryFailedDelegate = void(const std::string& reason);
  base::SharedEvent<OnSessionRecoveryFailedDelegate> OnSessionRecoveryFailed{"OnSessionRecoveryFailed"};

 private:
  using Flight = NakamaSessionRecoveryCoordinator::Flight;
  using Outcome = SessionRecoveryOutcome;
  using Path = SessionRecoveryDebugPath;

  void StartRecoveryOnMainThread(Host host, Flight flight);
  base::FreeTask<> GiveUpWhenNotBegunAsync(Flight flight);
  base::SharedTask<> RunAsync(Host host, Flight flight);
  base::SharedTask<> RecoverAndTellAsync(Host host, Flight flight);
  base::SharedTask<Outcome> RecoverAsync(Host host, Flight flight);
  base::SharedTask<> WaitForSignInAsync(Host host);
  base::SharedTask<std::optional<Outcome>> RefreshAsync(Flight flight, Token lifetime);
  base::SharedTask<Outcome> SignDeviceInAsync(Host host, Flight flight, bool wasSuppressed, Token lifetime);
  base::SharedTask<Outcome> AuthenticateDeviceAsync(Host host, Flight flight, bool wasSuppressed, Token lifetime);
  std::optional<Outcome> FindBlock(const SessionRecoveryFlight& flight, bool wasSuppressed) const;
  Outcome Install(const SessionRecoveryFlight& flight, const SessionRef& session, Path path,
                  const std::string& usedRefreshToken = "");
  void FollowChangeOfUser(const std::string& previousUserId, const SessionRef& session) const;
  base::SharedTask<> AnnounceAsync(Host host, Flight flight, Outcome outcome);
  Outcome SupersededOutcome(const SessionRecoveryFlight& flight) const;
  Outcome Fail(const SessionRecoveryFlight& flight, const std::string& reason, const std::string& warning) const;
  void Resolve(const Flight& flight, const Outcome& outcome);
  void NotifySessionRecoveryFailed(const std::string& reason) const;

  const Needs needs_;
};

}  // namespace server
