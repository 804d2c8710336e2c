#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>

#include "sdk/core/ConnectivityService.h"
#include "server/accounts/legacy/LegacyAccountMigration.h"
#include "server/accounts/platform/PlatformAccountSwitchIdleGate.h"
#include "server/accounts/platform/PlatformAccountTracker.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/DeviceAuthOperations.h"
#include "server/auth/NakamaAuthProviderManager.h"
#include "server/auth/NakamaSessionTokenStore.h"
#include "server/auth/RolledBackSessionGuard.h"
#include "server/auth/SessionInitSender.h"
#include "server/auth/SessionRecoveryDiagnostics.h"
#include "server/core/AnnouncedAccount.h"
#include "server/core/INakamaApiEvents.h"
#include "server/core/INakamaServer.h"
#include "server/core/NakamaInitEventArgs.h"
#include "server/core/NakamaSettingsAsset.h"
#include "server/core/NakamaTrackerRegistry.h"
#include "server/core/NakamaUpdateCheckRunner.h"
#include "server/profiles/PlayerProfileService.h"

namespace server {

// The only owner of the player's session. It connects, signs this device in, keeps the session fresh, tells everybody
// what happens to it, and forgets it. One for each life of the package. Main thread, except for the readers and the
// recovery, which are asked from any.
//
//   InitializeAsync: connect -> restore the stored session, or sign the device in -> install -> announce
class NakamaAuthenticationHandler : public ISessionProvider,
                                    public ISessionRecovery,
                                    public IAnnouncedAccountGate,
                                    public std::enable_shared_from_this<NakamaAuthenticationHandler> {
 public:
  struct Needs {
    std::shared_ptr<INakamaServer> server = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<sdk::IKeychainService> keychainService = {};
    std::shared_ptr<NakamaTrackerRegistry> trackerRegistry = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // these two may be missing
    std::shared_ptr<PlayerProfileService> playerProfileService = {};
    NakamaEnvironmentDefinition environment = {};
    NakamaAuthProviderManager::Authenticators customAuthenticators = {};
  };
  explicit NakamaAuthenticationHandler(Needs needs);

  // ---- who is signed in ----
  SessionRef CurrentSession() const { return session_.load(); }
  std::string UserId() const override;
  std::string AuthToken() const override;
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
  base::SharedTask<NakamaInitEventArgs> InitializeAsync(base::CancellationToken token = {});
  std::optional<NakamaInitEventArgs> LastInitResult() const { return lastInitResult_; }
  void ReportSignedOutAtBoot();  // in its place, when the player wants to stay signed out
  base::SharedTask<> StartAuthentificationForDevice(base::CancellationToken token = {});
  // Makes a session the current one and tells everybody; ends when the game knows the account.
  base::SharedTask<> ProcessAuthenticationResult(SessionRef session, bool recovered, std::string previousUserId = "");
  // The same without telling anybody, while it is not decided yet which account stays.
  void ReplaceSession(const SessionRef& session);
  const NakamaAuthProviderManager& Providers() const { return providers_; }
  // A session of the account that such a login leads to; whoever asks decides what becomes of it.
  base::SharedTask<SessionRef> AuthenticateWithPlatformAsyncFromAuthInfo(NakamaAuthenticatorInfo info,
                                                                         base::CancellationToken token = {});

  // ---- keeping the session fresh ----
  base::SharedTask<SessionRef> EnsureFreshSessionAsync(base::CancellationToken token = {}) override;
  bool TryStartSessionReplay(const SessionRef& expected, const std::function<void(const std::string& token)>& start);
  const std::shared_ptr<SessionRecoveryDiagnostics>& RecoveryDiagnostics() const { return recoveryDiagnostics_; }
  // While anybody keeps the answer, a rejected session ends without a new sign-in of the device, and the game knows no
  // account. The first is for logouts and deletions.
  std::shared_ptr<void> BlockDeviceAuth();
  std::shared_ptr<void> BlockDeviceAuthForPlatformAccountSwitch();
  bool IsLogoutOrDeletionInProgress() const { return *teardowns_ > 0; }
  // Between changes of the player that follow the platform's account, and everything else done with the account.
  const std::shared_ptr<PlatformAccountSwitchIdleGate>& SwitchGate() const { return switchGate_; }
  const std::shared_ptr<PlatformAccountTracker>& PlatformAccounts() const { return platformAccounts_; }

  // ---- signing out, on this device only ----
  void Logout(bool resetDeviceIdentity = false);
  int SignOutGeneration() const { return signOutGeneration_; }  // one more with each

  base::SharedEvent<INakamaApiEvents::OnPostAuthenticationDelegate> OnPostAuthentication{"OnPostAuthentication"};
  base::SharedEvent<INakamaApiEvents::OnAuthenticationCompletedDelegate> OnAuthenticationCompleted{
      "OnAuthenticationCompleted"};
  base::SharedEvent<INakamaApiEvents::OnAuthenticationFailedDelegate> OnAuthenticationFailed{"OnAuthenticationFailed"};
  base::SharedEvent<void()> OnInitFinished{"OnInitFinished"};  // nobody needs to wait any longer; it may still go on
  base::SharedEvent<void(const NakamaInitEventArgs&)> OnInitCompleted{"OnInitCompleted"};
  base::SharedEvent<void(const std::string& previousUserId, const std::string& newUserId)> OnAccountChanged{
      "OnAccountChanged"};
  base::SharedEvent<void(const LegacyMigrationDiagnostics&)> OnLegacyMigrationAttempted{"OnLegacyMigrationAttempted"};
  // Somebody else is signed in on the device's platform, and the player has stayed, or has followed.
  base::SharedEvent<void(const PlatformAccountCheck&)> OnPlatformAccountChanged{"OnPlatformAccountChanged"};
  base::SharedEvent<void(NakamaLoginType)> OnPlatformAccountSwitchedAtBoot{"OnPlatformAccountSwitchedAtBoot"};
  base::SharedEvent<void(const std::string& reason)> OnSessionRecoveryFailed{"OnSessionRecoveryFailed"};

 private:
  using Token = base::CancellationToken;
  using InitTask = base::SharedTask<NakamaInitEventArgs>;
  using InitEnd = base::SharedCompletion<NakamaInitEventArgs>;

  // NakamaAuthenticationHandler.cpp: the session, and who hears of it
  void SetSession(const SessionRef& session);
  void Install(const SessionRef& session);
  void SetInitFinished();
  void TellServerOfSession();
  void RetirePreferredId(const std::string& userId) const;
  void NoteChangeOfUser(const std::string& previousUserId, const std::string& userId);
  base::SharedTask<> NotifyPostAuthenticationAsync(bool recovered, SessionRef session);
  base::SharedTask<> WatchSubscriberAsync(base::SharedTask<> task, std::string name, std::string userId) const;
  void Announce(const std::string& userId, bool recovered);
  Token StartPostAuthScope(const std::string& userId);
  void CancelPostAuthScope();
  static void Cancel(const std::optional<base::CancellationSource>& scope);
  std::optional<AnnouncedAccount> FindAnnouncedAccount() const;
  bool IsAmbientUser(const std::string& userId) const { return UserId() == userId; }
  std::shared_ptr<INakamaApiClient> GetApiClient() const;

  // HandlerInitialization.cpp: the way to a session
  base::SharedTask<> DriveInitializationAsync(base::CancellationSource stop, InitEnd ended, int generation);
  InitTask RunInitializationAsync(Token token);
  base::SharedTask<NakamaUpdateCheckRunner::Outcome> ReplayUpdateCheckAsync(NakamaUpdateCheckRunner::Resolver resolver,
                                                                            UpdateCheckCacheEntry cached);
  base::SharedTask<> ConnectAsync(Token token);
  base::SharedTask<> OpenAsync(Token token);
  NakamaInitEventArgs ResultOf(const std::exception_ptr& failure, bool wasConnecting, bool wasCancelled) const;
  void KeepResult(const NakamaInitEventArgs& result);
  void RetryWhenOnline(const NakamaInitEventArgs& result);
  void StopWaitingForNetwork();
  void OnConnectivityChanged(sdk::NetworkState state);
  void ClearSignedOutBoot();
  struct Launch;
  Launch LookBack();
  base::SharedTask<> AuthenticateAsync(Token token);
  void TellWhyItEnded(const std::exception_ptr& failure);
  base::SharedTask<SessionRef> RestoreStoredSessionAsync(std::shared_ptr<Launch> launch, Token token);
  base::SharedTask<SessionRef> RefreshStoredSessionAsync(std::string storedToken, std::string refreshToken,
                                                         Token token);
  base::SharedTask<SessionRef> SignDeviceInAsync(Token token);
  base::SharedTask<SessionRef> TryDeviceAsync(Token token);
  using Attempt = std::function<base::SharedTask<SessionRef>()>;
  struct Work {  // as the log calls it
    const char *name, *briefly;
  };
  base::SharedTask<SessionRef> RetryAsync(Attempt attempt, Work work, Token token,
                                          StatusCode finalStatus = StatusCode::OK);
  void ReportFailedAttempt(const std::exception_ptr& error, const Work& work, int retries);
  AuthRetriesExhaustedException GiveUp(const std::exception_ptr& error, const Work& work, int attempts);
  base::SharedTask<> PauseAsync(int pauseMs, Work work, Token token);

  // HandlerAccounts.cpp: whose account it is
  base::SharedTask<SessionRef> SettleLegacyAccountAsync(SessionRef session, Token token);
  void ForgetProvisionalSession(const SessionRef& session);
  base::SharedTask<std::vector<PlatformAccountCheck>> CheckPlatformAccountsAsync(std::string userId, Token token);
  using LegacyAttempt = std::shared_ptr<const LegacyMigrationDiagnostics>;
  base::SharedTask<> FollowPlatformAndTellAsync(SessionRef session, bool isRecovered, std::string previousUserId,
                                                LegacyAttempt attemptBefore, Token token);

  // HandlerRecovery.cpp: a new session in place of a rejected one
  struct Recovery;
  base::SharedTask<> RecoverAsync(std::shared_ptr<Recovery> recovery);
  base::SharedTask<> GiveUpWhenNotBegunAsync(std::shared_ptr<Recovery> recovery);
  base::SharedTask<SessionRef> GetNewSessionAsync(std::shared_ptr<Recovery> recovery);
  base::SharedTask<SessionRef> RefreshAsync(std::shared_ptr<Recovery> recovery);
  base::SharedTask<SessionRef> SignDeviceInAgainAsync(std::shared_ptr<Recovery> recovery);
  bool IsCurrent(const Recovery& recovery) const;
  void InstallRecovered(Recovery& recovery, const SessionRef& session);
  void Resolve(Recovery& recovery, const std::string& failure);

  const Needs needs_;
  const std::int64_t timeoutMs_;
  NakamaSessionTokenStore tokenStore_;
  const std::shared_ptr<DeviceAuthOperations> deviceAuth_;
  const std::shared_ptr<LegacyAccountMigration> legacyMigration_;
  RolledBackSessionGuard rolledBackSessions_;
  const std::shared_ptr<NakamaUpdateCheckRunner> updateCheck_;
  const NakamaAuthProviderManager providers_;
  const std::shared_ptr<PlatformAccountTracker> platformAccounts_;
  const std::shared_ptr<SessionInitSender> sessionInit_;
  const std::shared_ptr<SessionRecoveryDiagnostics> recoveryDiagnostics_ =
      std::make_shared<SessionRecoveryDiagnostics>();

  mutable std::mutex mutex_;  // guards every change of the session, and what follows
  std::atomic<SessionRef> session_;
  int sessionGeneration_ = 0;  // one more with each change
  std::shared_ptr<Recovery> recovery_;
  std::string announcedUserId_, scopeUserId_;
  std::optional<base::CancellationSource> scope_;
  struct DeviceIdSends;
  std::weak_ptr<DeviceIdSends> deviceIdSends_;

  using Count = std::shared_ptr<std::atomic<int>>;
  static std::shared_ptr<void> Hold(const Count& count);
  bool IsDeviceAuthBlocked() const { return *teardowns_ + *switches_ > 0; }
  const Count teardowns_ = std::make_shared<std::atomic<int>>(0), switches_ = std::make_shared<std::atomic<int>>(0);
  const std::shared_ptr<PlatformAccountSwitchIdleGate> switchGate_ =
      std::make_shared<PlatformAccountSwitchIdleGate>([teardowns = teardowns_] { return *teardowns > 0; });
  std::atomic<int> signOutGeneration_ = 0;
  // ---- main thread ----
  base::CancellationSource lifetime_;  // of the initialisations and recoveries up to the next sign-out
  InitTask initializing_;
  int initGeneration_ = 0;
  std::optional<NakamaInitEventArgs> lastInitResult_;
  bool isInitialized_ = false, isInitFinished_ = false, wasOffline_ = false, awaitsNetwork_ = false;
  base::SharedTask<> authRun_;
  double authBegun_ = 0;
  std::optional<base::CancellationSource> authStop_;
};

}  // namespace server
