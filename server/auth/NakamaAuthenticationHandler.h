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

// The only owner of the player's session. It signs this device in, keeps the session fresh, tells everybody what
// happens to it, and forgets it. One for each life of the package. Main thread, except for the readers and the
// recovery, which are asked from any.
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
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<sdk::IKeychainService> keychainService = {};
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // from here on they may be missing
    NakamaAuthProviderManager::Authenticators customAuthenticators = {};
    std::shared_ptr<IPlayerProfileService> playerProfileService = {};
  };
  explicit NakamaAuthenticationHandler(Needs needs);

  // ---- who is signed in ----
  SessionRef CurrentSession() const { return sessions_->CurrentSession(); }
  std::string UserId() const override { return sessions_->UserId(); }
  std::string AuthToken() const override { return sessions_->AuthToken(); }
  std::string RefreshToken() const { return sessions_->RefreshToken(); }
  bool IsAuthenticated() const override { return !AuthToken().empty(); }
  // The current one's, except while he was changed and the game has not heard of it yet.
  std::string UserIdTheGameKnows() const;
  std::optional<AnnouncedAccount> TryGetAnnouncedAccount() const override;
  std::shared_ptr<void> TryBeginDeviceIdSend(const AnnouncedAccount& expected) override;
  // Waits for what was begun there; no longer than that, and with a line in the log.
  base::SharedTask<> DrainDeviceIdSendsAsync(std::int64_t milliseconds);

  // ---- signing in ----
  // Never fails because of the network: the result says what happened. Whoever asks meanwhile joins. After a failure
  // without a network it begins again by itself when there is one.
  base::SharedTask<NakamaInitEventArgs> InitializeAsync(Token token = {}) override;
  bool IsInitializing() const { return initialization_->IsInitializing(); }
  std::optional<NakamaInitEventArgs> LastInitResult() const { return initialization_->LastInitResult(); }
  void ReportSignedOutAtBoot() { initialization_->ReportSignedOutAtBoot(); }  // in its place, when he wants to stay so
  base::SharedTask<> StartAuthentificationForDevice(Token token = {}) override;  // joins one that is under way
  // Makes a session the current one and tells everybody; ends when the game knows the account. Give the session again
  // as `expected` when ReplaceSession has installed it: a sign-out and newer tokens since then have the last word. How
  // long it took to get the session is for the analytics.
  base::SharedTask<> ProcessAuthenticationResult(SessionRef session, bool recovered, std::string previousUserId = "",
                                                 SessionRef expected = nullptr, int durationMs = 0);
  // Makes it the current one without telling anybody, while it is not decided yet which account stays.
  void ReplaceSession(const SessionRef& session);
  // The ways to sign in. There are none until the id of this device can be read.
  std::shared_ptr<const NakamaAuthProviderManager> ProviderManager() const {
    return providers_->TryGetProviderManager();
  }
  std::shared_ptr<INakamaAuthenticator> GetAuthenticator(NakamaLoginType loginType) const {
    return providers_->GetAuthenticator(loginType);
  }
  std::shared_ptr<INakamaAuthenticator> GetPlatformAuthenticator() const override {  // signs the device in, too
    return providers_->GetPlatformAuthenticator();
  }
  bool IsLoginTypeSupported(NakamaLoginType loginType) const { return providers_->IsLoginTypeSupported(loginType); }
  static NakamaLoginType PlatformLoginType() { return NakamaAuthenticatorBuilder::GetPlatformLoginType(); }
  // A session of the account that such a login, or this device, leads to; whoever asks decides what becomes of it.
  base::SharedTask<SessionRef> AuthenticateWithPlatformAsyncFromAuthInfo(NakamaAuthenticatorInfo info,
                                                                         Token token = {});
  base::SharedTask<SessionRef> AuthenticateOnceWithDeviceIdAsync(Token token);

  // ---- keeping the session fresh ----
  base::SharedTask<SessionRef> EnsureFreshSessionAsync(Token token = {}) override;
  // Only asks: whoever does installs the session himself, or leaves it. Fails when the server refuses.
  base::SharedTask<SessionRef> RefreshSessionAsync(std::string refreshToken, Token token) const;
  bool TryStartSessionReplay(const SessionRef& expected, const std::function<void(const std::string& token)>& start) {
    return recoveryFlow_->TryStartSessionReplay(expected, start);
  }
  const std::shared_ptr<SessionRecoveryDiagnostics>& RecoveryDiagnostics() const { return sessions_->Diagnostics(); }
  auto BeginReplayDebug(const std::string& method) const { return RecoveryDiagnostics()->BeginReplay(method); }
  // While anybody keeps the answer, a rejected session ends without a new sign-in of the device, and the game knows no
  // account. The first is for logouts and deletions.
  std::shared_ptr<void> BlockRecoveryDeviceAuthFallback() { return sessions_->BlockRecoveryDeviceAuthFallback(); }
  std::shared_ptr<void> BlockDeviceAuthForPlatformAccountSwitch() {
    return sessions_->BlockDeviceAuthForPlatformAccountSwitch();
  }
  bool IsLogoutOrDeletionInProgress() const { return sessions_->IsLogoutOrDeletionInProgress(); }
  bool IsPlatformAccountSwitchInProgress() const { return sessions_->IsPlatformAccountSwitchInProgress(); }
  bool IsDeviceAuthBlocked() const { return sessions_->IsDeviceAuthBlocked(); }
  // Between changes of the player that follow the platform's account, and everything else done with the account.
  const std::shared_ptr<PlatformAccountSwitchIdleGate>& SwitchGate() const { return switchGate_; }
  const std::shared_ptr<PlatformAccountTracker>& PlatformAccounts() const { return platformAccounts_; }

  // ---- signing out, on this device only ----
  void Logout(bool resetDeviceIdentity = false) override;
  int SignOutGeneration() const { return signOutGeneration_; }  // one more with each

  // ---- events ----
  using OnLegacyMigrationAttemptedDelegate = void(const LegacyMigrationDiagnostics&);
  using OnPlatformAccountChangedDelegate = void(const PlatformAccountCheck&);
  auto& OnInitFinished() { return initialization_->OnInitFinished; }
  auto& OnInitCompletedEvent() { return initialization_->OnInitCompletedEvent; }
  auto& OnPostAuthentication() { return announcer_->OnPostAuthentication; }
  // So long one of those may take before the log names him; 0 for as long as he likes.
  std::int64_t& PostAuthWatchdogMs() { return announcer_->PostAuthWatchdogMs; }
  auto& OnAccountChanged() { return announcer_->OnAccountChanged; }
  auto& OnAccountAnnounced() { return announcer_->OnAccountAnnounced; }
  auto& OnAuthenticationCompleted() { return announcer_->OnAuthenticationCompleted; }
  auto& OnAuthenticationFailed() { return failureFunnel_->OnAuthenticationFailed; }
  auto& OnSessionRecoveryFailed() { return recoveryFlow_->OnSessionRecoveryFailed; }
  auto& OnLegacyMigrationAttempted() { return onLegacyMigrationAttempted_; }
  // Somebody else is signed in on the device's platform, and the player has stayed, or has followed.
  auto& OnPlatformAccountChanged() { return onPlatformAccountChanged_; }
  auto& OnPlatformAccountSwitchedAtBoot() { return onPlatformAccountSwitchedAtBoot_; }

 private:
  // a new session
  void Install(const SessionRef& session);
  void RetirePreferredIdIfOwnedBy(const std::string& userId) const;
  void FollowChangeOfUser(const std::string& previousUserId, const std::string& userId) const;
  base::SharedTask<> TellAsync(SessionRef session, bool recovered);
  base::SharedTask<> InitSessionAsync(bool mayRecover = true);
  void Reset();

  // for the recovery
  std::shared_ptr<INakamaApiClient> GetApiClient() const override;
  Token GetInitializeLifetimeToken() const override { return initialization_->GetInitializeLifetimeToken(); }
  base::SharedTask<> AuthLoopTask() const override { return authLoopTask_; }
  base::SharedTask<> AnnounceRecoveredAsync(SessionRef session) override;

  // HandlerSignIn.cpp: the sign-in of this device, and whose account it leads to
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
  int tellings_ = 0;                 // of new sessions, to everybody
  base::SharedTask<> authLoopTask_;  // the sign-in of this device that is under way
  Token authLoopToken_;              // of whoever has begun it
};

}  // namespace server
