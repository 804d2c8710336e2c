#include "server/auth/NakamaAuthenticationHandler.h"

#include "base/MainThread.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/auth/SessionInitSender.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

static NakamaAuthenticationHandler::Needs Checked(NakamaAuthenticationHandler::Needs needs) {
  base::Given(needs.server.get(), "server");
  base::Given(needs.settings.get(), "settings");
  base::Given(needs.identityService.get(), "identityService");
  base::Given(needs.keychainService.get(), "keychainService");
  base::Given(needs.trackerRegistry.get(), "trackerRegistry");
  return needs;
}

// The login that knows the platform's account, if any.
static PlatformAccountTracker::FindSource PlatformAccountsOf(std::shared_ptr<LoginProviders> providers) {
  return [providers = std::move(providers)](NakamaLoginType loginType) {
    return std::dynamic_pointer_cast<IPlatformAccountSource>(providers->GetAuthenticator(loginType));
  };
}

NakamaAuthenticationHandler::NakamaAuthenticationHandler(Needs needs)
    : needs_(Checked(std::move(needs))),
      sessions_(std::make_shared<NakamaSessionRecoveryCoordinator>(needs_.keychainService)),
      sessionRefresher_(std::make_shared<SessionRefresher>(sessions_, needs_.server)),
      announcer_(std::make_shared<AccountAnnouncer>(sessions_)),
      failureFunnel_(std::make_shared<AuthRetryFailureFunnel>(needs_.trackerRegistry)),
      reconnectRetryCoordinator_(
          std::make_shared<NakamaReconnectRetryCoordinator>(NakamaReconnectRetryCoordinator::Needs{
              .connectivityService = needs_.connectivityService,
              .isAuthenticated = [sessions = sessions_] { return !sessions->AuthToken().empty(); },
              .isAutoAuthSuppressed = NakamaAutoAuthSuppress::IsSuppressed})),
      initialization_(std::make_shared<ClientInitialization>(
          ClientInitialization::Needs{.sessions = sessions_,
                                      .server = needs_.server,
                                      .settings = needs_.settings,
                                      .connectivityService = needs_.connectivityService,
                                      .reconnectRetryCoordinator = reconnectRetryCoordinator_})),
      authenticationRetryLoop_(std::make_shared<AuthenticationRetryLoop>(AuthenticationRetryLoop::Needs{
          .settings = needs_.settings,
          .connectivityService = needs_.connectivityService,
          .failureFunnel = failureFunnel_,
          .reconnectRetryCoordinator = reconnectRetryCoordinator_,
          .setInitFinished = [initialization = initialization_] { initialization->SetInitFinished(); }})),
      sessionInitReconnectRetry_(std::make_shared<SessionInitReconnectRetry>(needs_.connectivityService)),
      deviceAuth_(std::make_shared<DeviceAuthOperations>(needs_.settings)),
      deviceIdGate_(std::make_shared<DeviceIdReadinessGate>(needs_.settings, needs_.identityService)),
      legacyMigration_(
          std::make_shared<LegacyAccountMigration>(LegacyMigrationContext{.server = needs_.server,
                                                                          .settings = needs_.settings,
                                                                          .identityService = needs_.identityService,
                                                                          .deviceAuth = deviceAuth_})),
      storedSessions_(std::make_shared<StoredSessionRestorer>(StoredSessionRestorer::Needs{
          .sessions = sessions_,
          .rolledBackSessionGuard = std::make_shared<RolledBackSessionGuard>(RolledBackSessionGuard::Needs{
              .tokenStore = sessions_->TokenStore(),
              .settings = needs_.settings,
              .identityService = needs_.identityService,
              .connectivityService = needs_.connectivityService,
              .trackerRegistry = needs_.trackerRegistry,
              .isLegacyMigrationPending = [legacy = legacyMigration_] { return legacy->IsPending(); }}),
          .retryLoop = authenticationRetryLoop_,
          .refresher = sessionRefresher_,
          .server = needs_.server,
          .settings = needs_.settings})),
      recoveryFlow_(std::make_shared<NakamaSessionRecoveryFlow>(
          NakamaSessionRecoveryFlow::Needs{.sessions = sessions_,
                                           .refresher = sessionRefresher_,
                                           .settings = needs_.settings,
                                           .identityService = needs_.identityService,
                                           .trackerRegistry = needs_.trackerRegistry,
                                           .playerProfileService = needs_.playerProfileService,
                                           .deviceAuth = deviceAuth_,
                                           .legacyMigration = legacyMigration_})),
      providers_(
          std::make_shared<LoginProviders>(needs_.settings, needs_.identityService, needs_.customAuthenticators)),
      platformAccounts_(std::make_shared<PlatformAccountTracker>(PlatformAccountRecordStore(needs_.keychainService),
                                                                 PlatformAccountsOf(providers_), needs_.settings)),
      switchGate_(std::make_shared<PlatformAccountSwitchIdleGate>(
          [sessions = sessions_] { return sessions->IsLogoutOrDeletionInProgress(); })) {
  NakamaAutoAuthSuppress::Prime();
  if (!needs_.connectivityService || base::MainThread::Current()) return;
  NakamaLogger::Auth().Warn(
      "NakamaAuthenticationHandler constructed with no SynchronizationContext while IConnectivityService is registered "
      "— reconnect retries may run off the main thread. Construct the handler on the Ostra main thread.");
}

std::shared_ptr<INakamaApiClient> NakamaAuthenticationHandler::GetApiClient() const {
  return GetReadyClient<INakamaApiClient>(*needs_.server);
}

// ---- the signed-in player ----

std::string NakamaAuthenticationHandler::UserIdTheGameKnows() const {
  return switchGate_->HasUnannouncedPlayer() ? announcer_->AnnouncedUserId() : UserId();
}
std::optional<AnnouncedAccount> NakamaAuthenticationHandler::TryGetAnnouncedAccount() const {
  return announcer_->TryGetAnnouncedAccount();
}
std::shared_ptr<void> NakamaAuthenticationHandler::TryBeginDeviceIdSend(const AnnouncedAccount& expected) {
  return announcer_->TryBeginDeviceIdSend(expected);
}
base::SharedTask<> NakamaAuthenticationHandler::DrainDeviceIdSendsAsync(std::int64_t milliseconds) {
  return announcer_->DrainDeviceIdSendsAsync(milliseconds);
}

base::SharedTask<NakamaInitEventArgs> NakamaAuthenticationHandler::InitializeAsync(Token token) {
  return initialization_->InitializeAsync(shared_from_this(), std::move(token));
}
base::SharedTask<SessionRef> NakamaAuthenticationHandler::EnsureFreshSessionAsync(Token token) {
  return recoveryFlow_->EnsureFreshSessionAsync(shared_from_this(), std::move(token));
}
base::SharedTask<SessionRef> NakamaAuthenticationHandler::RefreshSessionAsync(std::string refreshToken,
                                                                              Token token) const {
  return sessionRefresher_->RefreshAsync(std::move(refreshToken), std::move(token));
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::AuthenticateWithPlatformAsyncFromAuthInfo(
    NakamaAuthenticatorInfo info, Token token) {
  const auto authenticator = GetAuthenticator(info.LoginType);
  if (!authenticator) {
    throw base::InvalidOperation(
        base::Format("Authenticator for {} is not available.", NakamaLoginTypeNames::ToName(info.LoginType)));
  }
  co_return co_await sdk::InvokeAsync(
      [=, client = GetApiClient()] { return authenticator->AuthenticateAsync(client, info, token); });
}

// ---- a new session ----

void NakamaAuthenticationHandler::Install(const SessionRef& session) {
  NakamaAutoAuthSuppress::SetSuppressed(false);
  initialization_->ReplaceSignedOutBootWithLogin(session->UserId);
  sessions_->Install(session, true);
  RetirePreferredIdIfOwnedBy(session->UserId);
}

void NakamaAuthenticationHandler::ReplaceSession(const SessionRef& session) {
  if (!session) return NakamaLogger::Auth().Warn("ReplaceSession ignored: null session (ambient session kept).");
  const std::string before = UserId();
  sessions_->Install(session, false);
  RetirePreferredIdIfOwnedBy(session->UserId);
  if (!before.empty() && before != session->UserId) announcer_->CancelPostAuthScope();
}

void NakamaAuthenticationHandler::RetirePreferredIdIfOwnedBy(const std::string& userId) const {
  constexpr auto reason = "its account was created or signed in";
  const bool isElsewhere = base::MainThread::IsKnown() && !base::MainThread::IsCurrent();
  if (!isElsewhere) return PreferredIdStore::RetireIfOwnedBy(userId, reason);
  if (PreferredIdStore::IsHeldIdOf(userId)) {
    base::MainThread::Post([userId] { PreferredIdStore::RetireIfOwnedBy(userId, reason); });
  }
}

void NakamaAuthenticationHandler::FollowChangeOfUser(const std::string& previousUserId,
                                                     const std::string& userId) const {
  const auto& profiles = needs_.playerProfileService;
  if (!previousUserId.empty() && previousUserId != userId) {
    NakamaLogger::Auth().Info("UserId changed from {} to {}, clearing installation id", previousUserId, userId);
    needs_.identityService->ClearInstallationId();
    if (profiles) profiles->ClearCache();
  }
  if (const auto kept = std::dynamic_pointer_cast<IPlayerProfileLocalData>(profiles)) kept->AcceptOwner(userId);
}

base::SharedTask<> NakamaAuthenticationHandler::ProcessAuthenticationResult(SessionRef session, bool recovered,
                                                                            std::string previousUserId,
                                                                            SessionRef expected, int durationMs) {
  if (!IsUsableSession(session)) throw base::InvalidOperation("The session is null or unusable.");
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (previousUserId.empty()) previousUserId = UserId();
  if (expected) {
    const auto [current, isOwned] = sessions_->ClaimAnnouncement(expected);
    if (!current) {
      log.Info("Authentication result was superseded by logout; skipping stale install and announce.");
      co_return;
    }
    if (isOwned) {
      log.Info(
          "Authentication result was superseded by a session whose announcement is already owned; skipping stale "
          "install and duplicate announce.");
      co_return;
    }
    if (current != expected) {
      log.Info("Authentication result kept the newer recovered tokens installed while migration completed.");
      recovered = recovered && current->UserId == expected->UserId;
      session = current;
    }
  } else {
    Install(session);
  }
  sdk::Forget(InitSessionAsync());
  const NakamaLoginType loginType = PlatformLoginType();
  needs_.trackerRegistry->NotifyAuthSuccess(loginType, durationMs, session->UserId, !recovered);
  needs_.trackerRegistry->NotifyNakamaUserIdReceived(session->UserId, loginType, !recovered);
  FollowChangeOfUser(previousUserId, session->UserId);
  initialization_->SetInitFinished();
  co_await TellAsync(session, recovered);
}

// Announces the player, and ends when the game knows the player. If that fails, the next start tries it again.
base::SharedTask<> NakamaAuthenticationHandler::TellAsync(SessionRef session, bool recovered) {
  const int number = ++tellings_;
  const auto telling = co_await base::Settled(announcer_->NotifyPostAuthenticationAsync(recovered, session));
  // The player may have left and come back in the meantime. In this case the latest announcement counts.
  if (number == tellings_ && sessions_->IsAmbientUser(session->UserId)) {
    initialization_->NoteTold(!telling.Failure() && announcer_->AnnouncedUserId() == session->UserId);
  }
  telling.Result();
}

// Tells the server in the background that the session begins.
base::FreeTask<> NakamaAuthenticationHandler::InitSessionAsync(bool mayRecover) {
  const auto client = GetApiClient();
  const std::string userId = UserId();
  sessionInitReconnectRetry_->Disarm();
  sessionInitReconnectRetry_->BeginSend();
  const auto sending = co_await base::Settled(
      SessionInitSender::SendAsync(client, userId, [sessions = sessions_] { return sessions->UserId(); }));
  sessionInitReconnectRetry_->EndSend();
  if (mayRecover && HasStatus(sending.Failure(), StatusCode::Unauthenticated) && UserId() == userId) {
    const SessionRef fresh = co_await EnsureFreshSessionAsync();  // a stored session had expired
    if (fresh && fresh->UserId == userId) co_return co_await InitSessionAsync(false);
  }
  const bool hasArrived = sending.Result();
  if (userId.empty() || UserId() != userId) co_return;
  if (hasArrived) co_return sessionInitReconnectRetry_->Disarm();
  sessionInitReconnectRetry_->Arm([weak = weak_from_this(), userId] {
    const auto self = weak.lock();
    if (self && self->UserId() == userId) sdk::Forget(self->InitSessionAsync());
  });
}

base::SharedTask<> NakamaAuthenticationHandler::AnnounceRecoveredAsync(SessionRef session) {
  sdk::Forget(InitSessionAsync());
  if (!IsInitializing()) initialization_->SetInitFinished();
  return TellAsync(std::move(session), true);
}

// ---- signing out ----

void NakamaAuthenticationHandler::Logout(bool resetDeviceIdentity) {
  authLoopTask_ = {};
  ++signOutGeneration_;
  try {
    sessions_->Clear();
  } catch (...) {  // the keychain may still have the tokens, but everything else must be reset
    Reset();
    throw;
  }
  Reset();
  platformAccounts_->Clear();
  legacyMigration_->NoteLogout();
  needs_.identityService->ClearInstallationId();
  PreferredIdStore::Rotate("the logout");
  if (resetDeviceIdentity) {
    needs_.identityService->ResetStickyId();
    providers_->Drop();
    legacyMigration_->NoteLogout();  // repeated for the new id
    NakamaLogger::Auth().Info("Device identity reset: sticky id rotated and authenticators rebuilt");
  }
  NakamaLogger::Auth().Info("User logged out, tokens and installation id cleared");
}

// Returns to the state before the first start. `initialization_` comes first: a start that waits for a subscriber may
// end with the player's scope.
void NakamaAuthenticationHandler::Reset() {
  initialization_->Reset();
  announcer_->Reset();
  sessionInitReconnectRetry_->Disarm();
  legacyMigration_->ResetServerSupport();
}

}  // namespace server
