#pragma once
#include <atomic>
#include <memory>
#include <string>

#include "server/accounts/platform/PlatformAccountSwitchIdleGate.h"
#include "server/accounts/platform/PlatformAccountTracker.h"
#include "server/auth/AccountAnnouncer.h"
#include "server/auth/ClientInitialization.h"
#include "server/auth/DeviceIdReadinessGate.h"
#include "server/auth/LoginProviders.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/auth/NakamaSessionRecoveryFlow.h"
#include "server/auth/SessionInitReconnectRetry.h"
#include "server/auth/StoredSessionRestorer.h"

namespace server {

// The only owner of the player's session. Signs this device in, keeps the session fresh, reports its changes, and
// deletes it. Each start of the server client creates a new one. Main thread only, except for the getters and the
// recovery, which are thread-safe.
//
//   InitializeAsync: connect -> restore the stored session, or sign the device in -> install -> announce
class NakamaAuthenticationHandler : public ISessionProvider,
                                    public ISessionRecovery,
                                    public IAnnouncedAccountGate,
                                    public IClientInitializationHost,
                                    public INakamaSessionRecoveryHost,
                                    public std::enable_shared_from_this<NakamaAuthenticationHandler> {
 public:
  using Token = base::CancellationToken;
  struct Needs {
    std::shared_ptr<INakamaServer> server = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<sdk::IKeychainService> keychainService = {};
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be null, like the next members
    NakamaAuthProviderManager::Authenticators customAuthenticators = {};
    std::shared_ptr<IPlayerProfileService> playerProfileService = {};
  };
  explicit NakamaAuthenticationHandler(Needs needs);

  // ---- the signed-in player ----
  SessionRef CurrentSession() const { return sessions_->CurrentSession(); }
  std::string UserId() const override { return sessions_->UserId(); }
  std::string AuthToken() const override { return sessions_->AuthToken(); }
  std::string RefreshToken() const { return sessions_->RefreshToken(); }
  bool IsAuthenticated() const override { return !AuthToken().empty(); }
  // The current player. During a switch to the account of another person on the phone, this is the player that the game
  // still knows; empty if the game knows none yet.
  std::string UserIdTheGameKnows() const;
  std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const override;
  std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected) override;
  // Waits for requests that began with TryBeginDeviceIdSend, but not longer than `milliseconds`. Logs a timeout.
  base::SharedTask<> DrainDeviceIdSendsAsync(std::int64_t milliseconds);

  // Starts the client. Never fails because of the network: the result says what happened. Callers share a start that is
  // under way. After a failure without a connection, the client starts again by itself when the device is online.
  base::SharedTask<NakamaInitEventArgs> InitializeAsync(Token token = {}) override;
  bool IsInitializing() const { return initialization_->IsInitializing(); }
  std::optional<NakamaInitEventArgs> LastInitResult() const { return initialization_->LastInitResult(); }
  // Call it instead of InitializeAsync if the player wants to stay signed out.
  void ReportSignedOutAtBoot() { initialization_->ReportSignedOutAtBoot(); }
  base::SharedTask<> StartAuthentificationForDevice(Token token = {}) override;  // joins a sign-in that is under way
  // Makes `session` the current one and reports it; ends when the game knows the account. If ReplaceSession has
  // installed the session, pass it as `expected`, too: a later sign-out or newer tokens then win. `durationMs` is how
  // long it took to get the session, for the analytics.
  base::SharedTask<> ProcessAuthenticationResult(SessionRef session, bool recovered, std::string previousUserId = "",
                                                 SessionRef expected = nullptr, int durationMs = 0);
  // Makes `session` the current one without reporting it. Use it until it is decided which account stays.
  void ReplaceSession(const SessionRef& session);
  // The ways to sign in. Null until the id of this device can be read.
  std::shared_ptr<const NakamaAuthProviderManager> ProviderManager() const {
    return providers_->TryGetProviderManager();
  }
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType) const {
    return providers_->GetAuthenticator(loginType);
  }
  // The provider that also signs the device in.
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator() const override {
    return providers_->GetPlatformAuthenticator();
  }
  bool IsLoginTypeSupported(NakamaLoginType loginType) const { return providers_->IsLoginTypeSupported(loginType); }
  static NakamaLoginType PlatformLoginType() { return NakamaAuthenticatorBuilder::GetPlatformLoginType(); }
  // Return a session of the account that belongs to this login or device. They do not install it; the caller decides.
  base::SharedTask<SessionRef> AuthenticateWithPlatformAsyncFromAuthInfo(NakamaAuthenticatorInfo info,
                                                                         Token token = {});
  base::SharedTask<SessionRef> AuthenticateOnceWithDeviceIdAsync(Token token);

  // ---- keeping the session fresh ----
  base::SharedTask<SessionRef> EnsureFreshSessionAsync(Token token = {}) override;
  // Only requests a new session and does not install it. Fails if the server rejects the token.
  base::SharedTask<SessionRef> RefreshSessionAsync(std::string refreshToken, Token token) const;
  bool TryStartSessionReplay(const SessionRef& expected, const std::function<void(const std::string& token)>& start) {
    return recoveryFlow_->TryStartSessionReplay(expected, start);
  }
  const std::shared_ptr<SessionRecoveryDiagnostics>& RecoveryDiagnostics() const { return sessions_->Diagnostics(); }
  auto BeginReplayDebug(const std::string& method) const { return RecoveryDiagnostics()->BeginReplay(method); }
  // While the returned object lives, a rejected session ends without a new sign-in of the device, and
  // TryGetAnnouncedAccount returns nothing. The first function is for logouts and deletions.
  std::shared_ptr<void> BlockRecoveryDeviceAuthFallback() { return sessions_->BlockRecoveryDeviceAuthFallback(); }
  std::shared_ptr<void> BlockDeviceAuthForPlatformAccountSwitch() {
    return sessions_->BlockDeviceAuthForPlatformAccountSwitch();
  }
  bool IsLogoutOrDeletionInProgress() const { return sessions_->IsLogoutOrDeletionInProgress(); }
  bool IsPlatformAccountSwitchInProgress() const { return sessions_->IsPlatformAccountSwitchInProgress(); }
  bool IsDeviceAuthBlocked() const { return sessions_->IsDeviceAuthBlocked(); }
  // Holds back other work on the account while the game switches to the account of another person who has signed in on
  // the phone.
  const std::shared_ptr<PlatformAccountSwitchIdleGate>& SwitchGate() const { return switchGate_; }
  const std::shared_ptr<PlatformAccountTracker>& PlatformAccounts() const { return platformAccounts_; }

  // ---- signing out, on this device only ----
  void Logout(bool resetDeviceIdentity = false) override;
  int SignOutGeneration() const { return signOutGeneration_; }  // increased at each sign-out

  // ---- events ----
  using OnLegacyMigrationAttemptedDelegate = void(const LegacyMigrationDiagnostics&);
  using OnPlatformAccountChangedDelegate = void(const PlatformAccountCheck&);
  auto& OnInitFinished() { return initialization_->OnInitFinished; }
  auto& OnInitCompletedEvent() { return initialization_->OnInitCompletedEvent; }
  auto& OnPostAuthentication() { return announcer_->OnPostAuthentication; }
  // If a subscriber of OnPostAuthentication takes longer than this, the log names it. 0: no limit.
  std::int64_t& PostAuthWatchdogMs() { return announcer_->PostAuthWatchdogMs; }
  auto& OnAccountChanged() { return announcer_->OnAccountChanged; }
  auto& OnAccountAnnounced() { return announcer_->OnAccountAnnounced; }
  auto& OnAuthenticationCompleted() { return announcer_->OnAuthenticationCompleted; }
  auto& OnAuthenticationFailed() { return failureFunnel_->OnAuthenticationFailed; }
  auto& OnSessionRecoveryFailed() { return recoveryFlow_->OnSessionRecoveryFailed; }
  auto& OnLegacyMigrationAttempted() { return onLegacyMigrationAttempted_; }
  // One of them is raised if the client finds another account signed in on the platform. OnPlatformAccountChanged: the
  // player stays in the present account of the game. OnPlatformAccountSwitchedAtBoot: the client has switched to the
  // account of the new login.
  auto& OnPlatformAccountChanged() { return onPlatformAccountChanged_; }
  auto& OnPlatformAccountSwitchedAtBoot() { return onPlatformAccountSwitchedAtBoot_; }

 private:
  // a new session
  void Install(const SessionRef& session);
  void RetirePreferredIdIfOwnedBy(const std::string& userId) const;
  void FollowChangeOfUser(const std::string& previousUserId, const std::string& userId) const;
  base::SharedTask<> TellAsync(SessionRef session, bool recovered);
  base::FreeTask<> InitSessionAsync(bool mayRecover = true);
  void Reset();

  // for the recovery
  std::shared_ptr<INakamaApiClient> GetApiClient() const override;
  Token GetInitializeLifetimeToken() const override { return initialization_->GetInitializeLifetimeToken(); }
  base::SharedTask<> AuthLoopTask() const override { return authLoopTask_; }
  base::SharedTask<> AnnounceRecoveredAsync(SessionRef session) override;

  // HandlerSignIn.cpp: signs this device in, and settles the account
  struct SignIn;
  base::SharedTask<> StartAuthentificationCoreAsync(Token token);
  void TellWhyItEnded(const std::exception_ptr& failure) const;
  base::SharedTask<SessionRef> AuthenticateWithRetriesAsync(Token token);
  base::SharedTask<> SettleLegacyAccountAsync(std::shared_ptr<SignIn> signIn, Token token);
  base::SharedTask<std::vector<PlatformAccountCheck>> CheckPlatformAccountsAsync(std::string userId, Token token);
  base::SharedTask<> FollowPlatformAndTellAsync(std::shared_ptr<SignIn> signIn, Token token);
  void RaiseLegacyMigrationAttempted(const std::shared_ptr<const LegacyMigrationDiagnostics>& before) const;
  void RaisePlatformAccountChanged(const std::vector<PlatformAccountCheck>& changes) const;
  void RaisePlatformAccountSwitchedAtBoot(const std::optional<PlatformAccountSwitchResult>& switched) const;

  const Needs needs_;
  const std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions_;
  const std::shared_ptr<SessionRefresher> sessionRefresher_;
  const std::shared_ptr<AccountAnnouncer> announcer_;
  const std::shared_ptr<AuthRetryFailureFunnel> failureFunnel_;
  const std::shared_ptr<NakamaReconnectRetryCoordinator> reconnectRetryCoordinator_;
  const std::shared_ptr<ClientInitialization> initialization_;
  const std::shared_ptr<AuthenticationRetryLoop> authenticationRetryLoop_;
  const std::shared_ptr<SessionInitReconnectRetry> sessionInitReconnectRetry_;
  const std::shared_ptr<DeviceAuthOperations> deviceAuth_;
  const std::shared_ptr<DeviceIdReadinessGate> deviceIdGate_;
  const std::shared_ptr<LegacyAccountMigration> legacyMigration_;
  const std::shared_ptr<StoredSessionRestorer> storedSessions_;
  const std::shared_ptr<NakamaSessionRecoveryFlow> recoveryFlow_;
  const std::shared_ptr<LoginProviders> providers_;
  const std::shared_ptr<PlatformAccountTracker> platformAccounts_;
  const std::shared_ptr<PlatformAccountSwitchIdleGate> switchGate_;

  base::SharedEvent<OnLegacyMigrationAttemptedDelegate> onLegacyMigrationAttempted_{"OnLegacyMigrationAttempted"};
  base::SharedEvent<OnPlatformAccountChangedDelegate> onPlatformAccountChanged_{"OnPlatformAccountChanged"};
  base::SharedEvent<void(NakamaLoginType)> onPlatformAccountSwitchedAtBoot_{"OnPlatformAccountSwitchedAtBoot"};
  std::atomic<int> signOutGeneration_ = 0;
  int tellings_ = 0;                 // counts the announcements of new sessions
  base::SharedTask<> authLoopTask_;  // the running sign-in of this device
  Token authLoopToken_;              // the token of the caller that began this sign-in
};

}  // namespace server
