#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>

#include "base/SharedSlot.h"
#include "server/auth/NakamaSessionTokenStore.h"
#include "server/auth/SessionRecoveryDiagnostics.h"
#include "server/core/session/Session.h"

namespace server {

// A running recovery of the session, shared by all callers.
class SessionRecoveryFlight {
 public:
  SessionRecoveryFlight(int generation, std::string tokenAtStart, std::int64_t debugSequence)
      : Generation(generation), TokenAtStart(std::move(tokenAtStart)), DebugSequence(debugSequence) {}
  const int Generation;            // the session's generation when it began
  const std::string TokenAtStart;  // the auth token when the recovery began; may be empty
  const std::int64_t DebugSequence;
  const base::SharedCompletion<SessionRef> Completion;

  // TryBegin and TryClaimResolution return true only for the first caller.
  bool TryBegin() { return !hasBegun_.exchange(true); }
  bool TryClaimResolution() { return !isResolved_.exchange(true); }

 private:
  std::atomic<bool> hasBegun_ = false, isResolved_ = false;
};

// Holds the player's session and its tokens, and decides between competing changes: sign-ins, sign-outs, and the
// recovery of a session that the server rejects. Each change begins a new generation, by which operations of an older
// one notice that they are too late. Thread-safe.
class NakamaSessionRecoveryCoordinator : public std::enable_shared_from_this<NakamaSessionRecoveryCoordinator> {
 public:
  using Flight = std::shared_ptr<SessionRecoveryFlight>;
  explicit NakamaSessionRecoveryCoordinator(std::shared_ptr<sdk::IKeychainService> keychainService)
      : tokenStore_(std::move(keychainService)) {}

  SessionRef CurrentSession() const { return session_.Get(); }
  std::string UserId() const;  // empty if nobody is signed in, like both tokens
  std::string AuthToken() const;
  std::string RefreshToken() const;
  bool IsAmbientUser(const std::string& userId) const;  // true if this player is signed in
  NakamaSessionTokenStore& TokenStore() { return tokenStore_; }
  const std::shared_ptr<SessionRecoveryDiagnostics>& Diagnostics() const { return diagnostics_; }

  // Installs the session, or the session that has replaced it if its refresh token is used up. With `ownsAnnouncement`
  // the caller tells the game about the player. Otherwise ClaimAnnouncement decides later who does that.
  void Install(const SessionRef& session, bool ownsAnnouncement);
  void Clear();
  // Forgets the session. Returns false and does nothing if `expected` was replaced. Keeps the stored tokens: without
  // them the next launch would sign in another account.
  bool ClearProvisionalMigrationSession(const SessionRef& expected);
  struct Claim {
    SessionRef Session;  // the current session, which may be newer; null after a sign-out
    bool IsOwned;        // other code already announces its player
  };
  Claim ClaimAnnouncement(const SessionRef& expected);

  // ---- sessions by used refresh token ----
  // Remembers which session was created from the used refresh token, and stores its tokens for the next launch.
  void NoteRenewed(const std::string& usedRefreshToken, const SessionRef& session);
  // Returns the latest session that was created from this token, or null if none is known.
  SessionRef FindRenewed(const std::string& usedRefreshToken) const;

  // ---- for the recovery ----
  Flight JoinOrStartFlight(bool& isNew);
  void Detach(const Flight& flight);  // the next caller begins a new flight
  bool IsRecoveryCurrent(const SessionRecoveryFlight& flight) const;
  bool IsInstalledSessionCurrent(const SessionRef& session) const { return CurrentSession() == session; }
  // The result of a flight that came too late: the current session, if its token has changed.
  SessionRef SupersededSession(const SessionRecoveryFlight& flight) const;
  // Installs the session that a recovery has got. Returns the previous player's id, which may be empty. Returns nullopt
  // and does nothing if the flight is too late. A late flight may still replace a session of the same player that has
  // `usedRefreshToken`: that token is used up, so the session could not be renewed otherwise.
  std::optional<std::string> InstallRecovered(const SessionRecoveryFlight& flight, const SessionRef& session,
                                              const std::string& usedRefreshToken = "");
  bool DropRefreshToken(const SessionRecoveryFlight& flight);  // the server rejects it; false if the flight is too late

  // ---- blocks ----
  // While the returned object lives, a recovery does not sign the device in, and
  // AccountAnnouncer::TryGetAnnouncedAccount returns nullopt.
  std::shared_ptr<void> BlockRecoveryDeviceAuthFallback();  // for logouts and deletions
  std::shared_ptr<void> BlockDeviceAuthForPlatformAccountSwitch();
  bool IsLogoutOrDeletionInProgress() const { return recoveryDeviceAuthBlockCount_ > 0; }
  bool IsPlatformAccountSwitchInProgress() const { return platformAccountSwitchBlockCount_ > 0; }
  bool IsDeviceAuthBlocked() const { return IsLogoutOrDeletionInProgress() || IsPlatformAccountSwitchInProgress(); }

 private:
  void Replace(SessionRef session, SessionRef announcementOwner);
  SessionRef Renewed(const std::string& usedRefreshToken) const;
  void Store();
  static base::FreeTask<> StoreLaterAsync(std::weak_ptr<NakamaSessionRecoveryCoordinator> weak);
  void Forget();
  std::shared_ptr<void> Hold(std::atomic<int>& count);

  std::atomic<int> recoveryDeviceAuthBlockCount_ = 0, platformAccountSwitchBlockCount_ = 0;
  const std::shared_ptr<SessionRecoveryDiagnostics> diagnostics_ = std::make_shared<SessionRecoveryDiagnostics>();
  base::SharedSlot<const Session> session_;  // changed only with the lock held
  mutable std::mutex mutex_;                 // guards the rest
  SessionRef announcementOwner_;
  int recoveryGeneration_ = 0;
  Flight flight_;
  NakamaSessionTokenStore tokenStore_;
  bool willStoreLater_ = false, mustClearStore_ = false;
  std::set<std::string> usedRefreshTokens_;  // the used tokens that have led to `renewed_`
  SessionRef renewed_;
};

}  // namespace server
