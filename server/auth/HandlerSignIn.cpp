// The sign-in of this device, with the session of an earlier launch or a new one. Before the game is told, the account
// is settled: players of earlier releases get their former account, and another person may have signed in on the
// device's platform.
#include "base/Time.h"
#include "server/accounts/platform/PlatformAccountChangeResolution.h"
#include "server/auth/DeviceIdModeGuard.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/session/NakamaDeviceId.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/RaiseLogged.h"

namespace server {

struct NakamaAuthenticationHandler::SignIn {
  SessionRef session = {};
  SessionRef former = {};     // the session that was current when `session` was obtained
  SessionRef installed = {};  // equal to `session` once ReplaceSession has made it the current one
  bool isRecovered = false;   // the player has played before
  std::string previousUserId = {};
  int durationMs = 0;  // time until there was a session
  std::shared_ptr<const LegacyMigrationDiagnostics> migrationBefore = {};
};

base::SharedTask<> NakamaAuthenticationHandler::StartAuthentificationForDevice(Token token) {
  token.ThrowIfCancelled();  // the player has signed out
  NakamaAutoAuthSuppress::SetSuppressed(false);
  initialization_->ClearSignedOutBoot();
  const base::CancellationSource stop({std::move(token), GetInitializeLifetimeToken()});
  const auto isRunning = [this] { return authLoopTask_ && !authLoopTask_.HasEnded(); };
  if (!isRunning()) {
    const auto draining = co_await base::Settled(deviceAuth_->DrainNativeDeviceAuthAsync(stop.Token()));
    if (base::As<NativeDeviceAuthDrainTimeoutException>(draining.Failure())) initialization_->SetInitFinished();
    if (draining.Failure()) std::rethrow_exception(draining.Failure());
  }
  if (isRunning()) {
    NakamaLogger::Auth().Debug("Device authentication already in progress, awaiting existing loop.");
    const Token starter = authLoopToken_;
    const auto joined = co_await base::Settled(base::UnlessCancelled(authLoopTask_, stop.Token()));
    // The caller that began the run may cancel it, but only for itself.
    const bool isStillWanted = joined.WasCancelled() && starter.IsCancelled() && !stop.IsCancelled();
    if (isStillWanted) co_return co_await StartAuthentificationForDevice(stop.Token());
    co_return joined.Result();
  }
  authLoopToken_ = stop.Token();
  // Runs waiters at once, since a run may end without waiting.
  const base::SharedCompletion<> ended(base::Waiters::RunInside);
  authLoopTask_ = ended.Task();
  const auto run = co_await base::Settled(StartAuthentificationCoreAsync(stop.Token()));
  if (authLoopTask_ == ended.Task()) authLoopTask_ = {};
  ended.TryEndAs(run);
  if (!run.Failure()) co_return;
  TellWhyItEnded(run.Failure());
  std::rethrow_exception(run.Failure());
}

// Reports failures that were not already reported with the failed attempt.
void NakamaAuthenticationHandler::TellWhyItEnded(const std::exception_ptr& failure) const {
  const bool isLegacyLate = base::As<LegacyDeviceAuthenticationTimeoutException>(failure);
  const bool hasNoId =
      base::As<DeviceIdNotReadableException>(failure) && !base::As<StickyIdStoreNotReadyException>(failure);
  if (isLegacyLate || hasNoId) {
    needs_.trackerRegistry->NotifyAuthFailed(PlatformLoginType(), "ConnectionTimeout",
                                             isLegacyLate ? stillFinishing : base::MessageOf(failure), 0);
  }
  if (isLegacyLate || base::As<NativeDeviceAuthDrainTimeoutException>(failure)) initialization_->SetInitFinished();
}

base::SharedTask<> NakamaAuthenticationHandler::StartAuthentificationCoreAsync(Token token) {
  const std::int64_t storeWaitMs = co_await deviceIdGate_->EnsureStoreReadableAsync(token);
  const auto launch = storedSessions_->LookBack();
  const bool isFirstLaunch = launch->IsFirst(), hadDeviceId = deviceIdGate_->HasDeviceId();
  legacyMigration_->NoteLaunch(launch->HasStored(), launch->storedUserId);
  DeviceIdModeGuard::NoteLaunch(needs_.settings->useStickyId, launch->HasStored());
  const double begun = base::Uptime();
  needs_.trackerRegistry->NotifyAuthStarted(PlatformLoginType(), isFirstLaunch);

  const auto signIn = std::make_shared<SignIn>();
  if (launch->HasStored()) {
    const auto authenticate = [self = shared_from_this()](Token limit) {
      return self->AuthenticateOnceWithDeviceIdAsync(std::move(limit));
    };
    signIn->session = co_await storedSessions_->TryRestoreStoredSessionAsync(launch, authenticate, token);
    signIn->isRecovered = signIn->session != nullptr;
    if (signIn->session == CurrentSession()) signIn->installed = signIn->session;
  }
  if (!signIn->session) {
    co_await deviceIdGate_->EnsureDeviceIdReadableAsync(storeWaitMs, token);
    // Calls NoteLaunch again, since it needs the device id.
    if (!hadDeviceId) legacyMigration_->NoteLaunch(launch->HasStored(), launch->storedUserId);
    const bool isOfEarlierRelease = legacyMigration_->IsPending();
    signIn->session = co_await AuthenticateWithRetriesAsync(token);
    const bool isOwnersAgain = signIn->session->UserId == launch->recordedOwner;
    signIn->isRecovered = isOwnersAgain || (isOfEarlierRelease && !isFirstLaunch);
  }
  token.ThrowIfCancelled();  // a sign-out during the wait wins
  signIn->durationMs = static_cast<int>((base::Uptime() - begun) * 1000);
  for (const std::string& known : {UserId(), launch->discardedUserId, signIn->session->UserId}) {
    if (signIn->previousUserId.empty()) signIn->previousUserId = known;
  }
  // If the player has signed in to another account during the wait, that account stays, even if it was used before.
  const SessionRef now = signIn->former = CurrentSession();
  const bool isNew = now && now->Token != launch->storedToken && now->UserId != launch->discardedUserId;
  if (isNew && now->UserId != signIn->session->UserId) {
    co_return co_await ProcessAuthenticationResult(signIn->session, false, now->UserId, signIn->session);
  }
  signIn->migrationBefore = legacyMigration_->LastAttempt();
  co_await SettleLegacyAccountAsync(signIn, token);
  co_await FollowPlatformAndTellAsync(signIn, token);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::AuthenticateWithRetriesAsync(Token token) {
  token.ThrowIfCancelled();
  const NakamaLoginType loginType = PlatformLoginType();
  if (legacyMigration_->IsPending()) {
    NakamaLogger::Auth().Info(
        "Legacy device id found and migration not yet recorded as complete — authenticating through the legacy "
        "migration.");
  } else if (!GetPlatformAuthenticator()) {
    throw base::InvalidOperation(
        base::Format("Authenticator for {} is not available (the device id store may not be readable, or a required "
                     "platform/settings dependency is missing).",
                     NakamaLoginTypeNames::ToName(loginType)));
  }
  const auto attempt = [self = shared_from_this(), token] { return self->AuthenticateOnceWithDeviceIdAsync(token); };
  co_return co_await authenticationRetryLoop_->RunAsync(AuthenticationRetryLoop::Work::DeviceAuthentication, loginType,
                                                        attempt, token);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::AuthenticateOnceWithDeviceIdAsync(Token token) {
  co_await deviceAuth_->DrainNativeDeviceAuthAsync(token);
  const auto client = GetApiClient();
  std::function<base::SharedTask<SessionRef>(Token)> signIn;
  if (legacyMigration_->IsPending()) {
    const INakamaApiClient::DeviceLogin login = co_await legacyMigration_->ChooseLoginAsync(client, token);
    if (login.deviceId.empty()) throw MissingDeviceIdException(needs_.settings->useStickyId, "settings");
    signIn = [client, login](Token limit) { return client->AuthenticateDeviceAsync(login, std::move(limit)); };
  } else {
    const auto authenticator = GetPlatformAuthenticator();
    if (!authenticator) throw MissingDeviceIdException(needs_.settings->useStickyId, "settings");
    signIn = [client, authenticator](Token limit) {
      return authenticator->AuthenticateAsyncWithDeviceId(client, std::move(limit));
    };
  }
  co_return co_await deviceAuth_->AuthenticateDeviceOperationAsync(signIn, token);
}

// ---- players of earlier releases ----

base::SharedTask<> NakamaAuthenticationHandler::SettleLegacyAccountAsync(std::shared_ptr<SignIn> signIn, Token token) {
  const auto install = [this, signIn](const SessionRef& session) {
    ReplaceSession(session);
    signIn->session = signIn->installed = session;
  };
  if (legacyMigration_->IsPending()) {
    install(signIn->session);
    const auto resolving = co_await base::Settled(legacyMigration_->ResolveAsync(signIn->session, token));
    if (base::As<LegacyDeviceAuthenticationTimeoutException>(resolving.Failure())) {
      sessions_->ClearProvisionalMigrationSession(signIn->installed);
    }
    const LegacyMigrationDecision decision = resolving.Result();
    token.ThrowIfCancelled();
    // If the player has signed in to another account during the wait, that account stays, without this device's id.
    if (!sessions_->IsAmbientUser(signIn->session->UserId)) co_return;
    if (decision.SurvivingSession) install(decision.SurvivingSession);
    if (decision.ShouldFinish) co_await legacyMigration_->FinishAsync(token);
  } else if (legacyMigration_->IsLegacyStickyIdUnlinkPending()) {
    install(signIn->session);
  }
  co_await legacyMigration_->EnsureLegacyStickyIdUnlinkedAsync(token);
  token.ThrowIfCancelled();
}

void NakamaAuthenticationHandler::RaiseLegacyMigrationAttempted(
    const std::shared_ptr<const LegacyMigrationDiagnostics>& before) const {
  const auto attempt = legacyMigration_->LastAttempt();
  if (!attempt || attempt == before) return;
  RaiseLogged(onLegacyMigrationAttempted_, NakamaLogger::Auth(), "OnLegacyMigrationAttempted subscriber threw",
              *attempt);
}

// ---- another account on the platform ----

base::SharedTask<std::vector<PlatformAccountCheck>> NakamaAuthenticationHandler::CheckPlatformAccountsAsync(
    std::string userId, Token token) {
  if (userId.empty()) co_return {};
  if (!needs_.settings->platformAccountCheckEnabled) {
    NakamaLogger::Auth().Info("The platform account check is off in the settings; skipped for user {}.", userId);
    co_return {};
  }
  const auto checking = co_await base::Settled(platformAccounts_->CheckRecordedAsync(userId, token));
  token.ThrowIfCancelled();
  if (checking.Failure()) {
    NakamaLogger::Auth().Exception(checking.Failure(), "The platform account check failed; continuing authentication");
    co_return {};
  }
  std::vector<PlatformAccountCheck> changes = checking.Result();
  std::erase_if(changes, [](const PlatformAccountCheck& check) { return !check.IsChanged(); });
  co_return changes;
}

base::SharedTask<> NakamaAuthenticationHandler::FollowPlatformAndTellAsync(std::shared_ptr<SignIn> signIn,
                                                                           Token token) {
  std::vector<PlatformAccountCheck> changes = co_await CheckPlatformAccountsAsync(signIn->session->UserId, token);
  const SessionRef before = CurrentSession();
  // If another session has become the current one in the meantime, `session` counts as installed and replaced.
  if (!signIn->installed && before != signIn->former) signIn->installed = signIn->session;
  if (signIn->installed && before != signIn->installed) {  // renewed, or the player has changed
    if (!before || before->UserId != signIn->session->UserId) changes.clear();
    if (!changes.empty()) signIn->session = signIn->installed = before;
  }
  PlatformAccountChangeResolution::Outcome outcome;
  if (!changes.empty()) {
    const auto resolution =
        std::make_shared<PlatformAccountChangeResolution>(AccountNeeds{.handler = shared_from_this(),
                                                                       .server = needs_.server,
                                                                       .identityService = needs_.identityService,
                                                                       .settings = needs_.settings,
                                                                       .trackerRegistry = needs_.trackerRegistry});
    outcome = co_await resolution->ResolveAsync(signIn->session, changes, token);
    const SessionRef now = outcome.SwitchedSession ? outcome.SwitchedSession : CurrentSession();
    if (now && now != before) signIn->session = signIn->installed = now;
    if (outcome.Switched) signIn->isRecovered = false;
  }
  const auto telling = co_await base::Settled(ProcessAuthenticationResult(
      signIn->session, signIn->isRecovered, signIn->previousUserId, signIn->installed, signIn->durationMs));
  if (outcome.CompleteBootAnnounce) outcome.CompleteBootAnnounce();
  if (telling.Failure()) std::rethrow_exception(telling.Failure());
  RaiseLegacyMigrationAttempted(signIn->migrationBefore);
  if (!token.IsCancelled()) {
    RaisePlatformAccountChanged(outcome.Unresolved);
    RaisePlatformAccountSwitchedAtBoot(outcome.Switched);
  }
  if (!IsAuthenticated()) token.ThrowIfCancelled();  // signed out in the meantime, perhaps by a subscriber
}

// Skips changes of a player who is no longer signed in, perhaps because of a previous change.
void NakamaAuthenticationHandler::RaisePlatformAccountChanged(const std::vector<PlatformAccountCheck>& changes) const {
  for (const PlatformAccountCheck& change : changes) {
    if (!sessions_->IsAmbientUser(change.NakamaUserId)) return;
    needs_.trackerRegistry->NotifyPlatformAccountChanged(change.LoginType, change.NakamaUserId);
    RaiseLogged(onPlatformAccountChanged_, NakamaLogger::Auth(), "OnPlatformAccountChanged subscriber threw", change);
  }
}

void NakamaAuthenticationHandler::RaisePlatformAccountSwitchedAtBoot(
    const std::optional<PlatformAccountSwitchResult>& switched) const {
  if (!switched || !sessions_->IsAmbientUser(switched->NewUserId)) return;
  needs_.trackerRegistry->NotifyPlatformAccountSwitched(switched->LoginType, switched->PreviousUserId,
                                                        switched->NewUserId);
  RaiseLogged(onPlatformAccountSwitchedAtBoot_, NakamaLogger::Auth(),
              "OnPlatformAccountSwitchedAtBoot subscriber threw", switched->LoginType);
}

}  // namespace server
