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

// A recovery of the session that is under way. Everybody who asks for one meanwhile gets its end.
class SessionRecoveryFlight {
 public:
  SessionRecoveryFlight(int generation, std::string tokenAtStart, std::int64_t debugSequence)
      : Generation(generation), TokenAtStart(std::move(tokenAtStart)), DebugSequence(debugSequence) {}
  const int Generation;            // of the session when it began
  const std::string TokenAtStart;  // which was rejected
  const std::int64_t DebugSequence;
  const base::SharedCompletion<SessionRef> Completion;

  // Both are true for the first who asks.
  bool TryBegin() { return !hasBegun_.exchange(true); }
  bool TryClaimResolution() { return !isResolved_.exchange(true); }

 private:
  std::atomic<bool> hasBegun_ = false, isResolved_ = false;
};

// Holds the player's session and its tokens, and decides between those who change it: sign-ins, sign-outs and the
// recovery of a session that the server rejects. Each change begins a new generation, so that whoever began in an older
// one knows that he is too late. From any thread.
class NakamaSessionRecoveryCoordinator : public std::enable_shared_from_this<NakamaSessionRecoveryCoordinator> {
 public:
  using Flight = std::shared_ptr<SessionRecoveryFlight>;
  explicit NakamaSessionRecoveryCoordinator(std::shared_ptr<sdk::IKeychainService> keychainService)
      : tokenStore_(std::move(keychainService)) {}

  SessionRef CurrentSession() const { return session_.Get(); }
  std::string UserId() const;  // these are empty when nobody is signed in
  std::string AuthToken() const;
  std::string RefreshToken() const;
  bool IsAmbientUser(const std::string& userId) const;  // false when nobody is signed in
  NakamaSessionTokenStore& TokenStore() { return tokenStore_; }
  const std::shared_ptr<SessionRecoveryDiagnostics>& Diagnostics() const { return diagnostics_; }

  // ---- changes ----
  // One whose refresh token is used up gives way to the session that came for it.
  // Who installs a session either tells the game of its player, and owns that, or leaves it to whoever claims it later.
  void Install(const SessionRef& session, bool ownsAnnouncement);
  void Clear();
  // Unless another one has taken its place. Its tokens stay for the next launch, which would else be somebody else's.
  bool ClearProvisionalMigrationSession(const SessionRef& expected);
  struct Claim {
    SessionRef Session;  // the current one, which may be a newer one; none after a sign-out
    bool IsOwned;        // its player is being announced already
  };
  Claim ClaimAnnouncement(const SessionRef& expected);

  // ---- which session came for a refresh token ----
  void NoteRenewed(const std::string& usedRefreshToken, const SessionRef& session);  // also for the next launch
  SessionRef FindRenewed(const std::string& usedRefreshToken) const;  // the latest; none while the token is good

  // ---- for the recovery ----
  Flight JoinOrStartFlight(bool& isNew);
  void Detach(const Flight& flight);  // who asks from now on begins another one
  bool IsRecoveryCurrent(const SessionRecoveryFlight& flight) const;
  bool IsInstalledSessionCurrent(const SessionRef& session) const { return CurrentSession() == session; }
  // What the flight's callers get when somebody else was faster: his session, if it has another token.
  SessionRef SupersededSession(const SessionRecoveryFlight& flight) const;
  // Gives the player before, who may be nobody; none when the flight is too late. It never is for a session that has
  // the refresh token which was used up for this one: that would be its last.
  std::optional<std::string> InstallRecovered(const SessionRecoveryFlight& flight, const SessionRef& session,
                                              const std::string& usedRefreshToken = "");
  bool DropRefreshToken(const SessionRecoveryFlight& flight);  // the server does not take it; false when too late

  // ---- while anybody keeps the answer, no device signs in by itself and the game knows no account ----
  std::shared_ptr<void> BlockRecoveryDeviceAuthFallback();  // for logouts and deletions
  std::shared_ptr<void> BlockDeviceAuthForPlatformAccountSwitch();
  bool IsLogoutOrDeletionInProgress() const { return recoveryDeviceAuthBlockCount_ > 0; }
  bool IsPlatformAccountSwitchInProgress() const { return platformAccountSwitchBlockCount_ > 0; }
  bool IsDeviceAuthBlocked() const { return IsLogoutOrDeletionInProgress() || IsPlatformAccountSwitchInProgress(); }

 private:
  void Replace(SessionRef session, SessionRef announcementOwner);
  SessionRef Renewed(const std::string& usedRefreshToken) const;
  void Store();
  static base::SharedTask<> StoreLaterAsync(std::weak_ptr<NakamaSessionRecoveryCoordinator> weak);
  void Forget();
  std::shared_ptr<void> Hold(std::atomic<int>& count);

  std::atomic<int> recoveryDeviceAuthBlockCount_ = 0, platformAccountSwitchBlockCount_ = 0;
  const std::shared_ptr<SessionRecoveryDiagnostics> diagnostics_ = std::make_shared<SessionRecoveryDiagnostics>();
  base::SharedSlot<const Session> session_;  // changed with the lock only
  mutable std::mutex mutex_;                 // guards what follows
  SessionRef announcementOwner_;
  int recoveryGeneration_ = 0;
  Flight flight_;
  NakamaSessionTokenStore tokenStore_;
  bool willStoreLater_ = false, mustClearStore_ = false;
  std::set<std::string> usedRefreshTokens_;  // one after the other, up to this session:
  SessionRef renewed_;
};

}  // namespace server
