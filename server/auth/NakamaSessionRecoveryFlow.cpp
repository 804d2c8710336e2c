/*
 * Callers whose session was rejected wait together on one flight, and the caller that created it
 * starts the work on the main thread. The work tries the refresh token first and turns to device
 * authentication only if that token is missing or rejected; other refresh failures end the flight.
 * Because a sign-in or sign-out may happen during its waits, it asks the coordinator again whether
 * it is still current, and a flight that is too late answers with the newer session or null. A new
 * session is installed before the callers hear of it, and a changed player is announced to the
 * game first. Resolve then completes the flight once, detaches it and reports a failure.
 */
#include "server/auth/NakamaSessionRecoveryFlow.h"

#include "base/MainThread.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/NakamaAuthenticatorBuilder.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PreferredIdStore.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/RaiseLogged.h"

namespace server {
// A count and not a flag, so that the end of an inner notification does not hide the outer one. It
// is kept per thread because failures may be reported on any thread.
static thread_local int failureNotifyDepth = 0;  // the number of nested notifications on this thread

// ---- callers ----

base::SharedTask<SessionRef> NakamaSessionRecoveryFlow::EnsureFreshSessionAsync(Host host, Token token) {
  // Comes before the join, so that a caller who has already given up does not start a recovery.
  if (token.IsCancelled()) return base::FailedTask<SessionRef>(std::make_exception_ptr(base::Cancelled(token)));
  bool isNew = false;
  const Flight flight = needs_.sessions->JoinOrStartFlight(isNew);
  if (isNew) StartRecoveryOnMainThread(std::move(host), flight);
  // The caller's token ends only the caller's own wait. The flight does not know this token and
  // goes on for the others.
  return base::UnlessCancelled(flight->Completion.Task(), std::move(token));
}

void NakamaSessionRecoveryFlow::StartRecoveryOnMainThread(Host host, Flight flight) {
  // Holds this object, the host and the flight until the posted call has run. TryBegin decides
  // between this start and GiveUpWhenNotBegunAsync: if the main thread wakes after 90 seconds, the
  // flight was given up at 60, and this does nothing.
  const auto start = [self = shared_from_this(), host = std::move(host), flight] {
    if (flight->TryBegin()) sdk::Forget(self->RunAsync(host, flight));
  };
  // While the main thread is not known yet, the current thread is taken as good enough, and the
  // work starts here.
  const bool isElsewhere = base::MainThread::IsKnown() && !base::MainThread::IsCurrent();
  if (!isElsewhere && failureNotifyDepth == 0) return start();
  base::MainThread::Post(start);
  sdk::Forget(GiveUpWhenNotBegunAsync(flight));
}

// Ends the flight if the main thread has not begun it in time. The main thread may stand still, in the background or at
// the end of the program.
base::FreeTask<> NakamaSessionRecoveryFlow::GiveUpWhenNotBegunAsync(Flight flight) {
  constexpr std::int64_t patienceMs = 60000;
  co_await base::EndsWithin(flight->Completion.Task(), patienceMs);
  // False means that the recovery has begun, even if it is still running. Only the wait for its
  // start is limited here, so a slow recovery is left alone.
  if (!flight->TryBegin()) co_return;
  const std::string reason =
      base::Format("Session recovery was never dispatched within {}ms; the target context is not pumping.", patienceMs);
  NakamaLogger::Auth().Warn(reason);
  Resolve(flight, Outcome::Failed(reason));
}

bool NakamaSessionRecoveryFlow::TryStartSessionReplay(const SessionRef& expected,
                                                      const std::function<void(const std::string&)>& start) {
  if (!start) throw base::ArgumentNullError("startReplay");
  // Compares the objects, not the players: a renewed session of the same player is another object,
  // and the caller's old token must not be replayed then.
  if (!expected || needs_.sessions->CurrentSession() != expected || expected->Token.empty()) return false;
  start(expected->Token);
  // `start` is the caller's code and may itself lead to a sign-out or a new session, so the check
  // from above is repeated.
  return needs_.sessions->CurrentSession() == expected;
}

// ---- from the rejected session to a new one ----

// Ends the flight after any failure, so that callers never wait forever.
base::SharedTask<> NakamaSessionRecoveryFlow::RunAsync(Host host, Flight flight) {
  // RecoverAndTellAsync already turns errors of the recovery itself into an outcome. What arrives
  // here failed later, for example in the announcement or in the logout after it, when callers may
  // still be waiting. If the flight was resolved before, Resolve changes nothing.
  const auto running = co_await base::Settled(RecoverAndTellAsync(host, flight));
  if (!running.Failure()) co_return;
  NakamaLogger::Auth().Warn("Session recovery failed: {}", base::Describe(running.Failure()));
  Resolve(flight, Outcome::Failed(base::MessageOf(running.Failure())));
}

base::SharedTask<> NakamaSessionRecoveryFlow::RecoverAndTellAsync(Host host, Flight flight) {
  const auto recovering = co_await base::Settled(RecoverAsync(host, flight));
  const std::exception_ptr error = recovering.Failure();
  // A sign-out cancels the lifetime token and may so end the recovery with an exception. Fail
  // notices that the flight is no longer current and returns a superseded outcome instead of a
  // failure.
  Outcome outcome = error ? Fail(*flight, base::MessageOf(error), "Session recovery failed: " + base::Describe(error))
                          : recovering.Result();
  const bool isInstalled = outcome.DebugPath == Path::Refresh || outcome.DebugPath == Path::DeviceAuthentication;
  if (isInstalled && outcome.UserChanged) {
    co_await AnnounceAsync(host, flight, outcome);
  } else {
    // Another session may have been installed since this one was, and callers must then get the
    // newer one. Outcomes that installed nothing have no session to compare and pass unchanged.
    const bool isStillCurrent = !isInstalled || needs_.sessions->IsInstalledSessionCurrent(outcome.Session);
    Resolve(flight, isStillCurrent ? outcome : SupersededOutcome(*flight));
  }
}

base::SharedTask<SessionRecoveryOutcome> NakamaSessionRecoveryFlow::RecoverAsync(Host host, Flight flight) {
  // Taken before the first wait. If it were fetched after a sign-out that happened meanwhile, it
  // might belong to the next lifetime, and that sign-out would not cancel this recovery.
  const Token lifetime = host->GetInitializeLifetimeToken();
  // this call also makes the value known on every thread
  const bool wasSuppressed = NakamaAutoAuthSuppress::IsSuppressed();
  co_await WaitForSignInAsync(host);
  if (const std::optional<Outcome> refreshed = co_await RefreshAsync(flight, lifetime)) co_return *refreshed;
  co_return co_await SignDeviceInAsync(host, flight, wasSuppressed, lifetime);
}

// A running sign-in may need the stored refresh token, or have used it up.
base::SharedTask<> NakamaSessionRecoveryFlow::WaitForSignInAsync(Host host) {
  const base::SharedTask<> loop = host->AuthLoopTask();
  // If there is a session, the sign-in may be waiting for this recovery.
  if (!loop || loop.HasEnded() || needs_.sessions->CurrentSession()) co_return;
  NakamaLogger::Auth().Info("Session recovery is waiting for the in-flight device authentication.");
  // Only the end of the sign-in matters here, not its success. What it has changed shows in the
  // current session and the stored tokens, which the next steps read.
  co_await DeviceAuthOperations::AwaitWithoutObservingResultAsync(loop, "Device auth loop");
}

// Empty if there is no refresh token, or the server rejects it.
base::SharedTask<std::optional<SessionRecoveryOutcome>> NakamaSessionRecoveryFlow::RefreshAsync(Flight flight,
                                                                                                Token lifetime) {
  NakamaSessionRecoveryCoordinator& sessions = *needs_.sessions;
  // Read first and checked afterwards: if the flight is still current after the read, the token is
  // from its own generation. In the other order, a sign-in between the two steps could slip in
  // another player's token.
  std::string refreshToken = sessions.RefreshToken();
  // The token may belong to the next player.
  if (!sessions.IsRecoveryCurrent(*flight)) co_return SupersededOutcome(*flight);
  if (refreshToken.empty()) refreshToken = sessions.TokenStore().ReadRefreshToken();
  if (refreshToken.empty()) co_return std::nullopt;
  // Without a session, this recovery runs before the first sign-in. If the server rejects the token, that sign-in will
  // find no tokens, but must know their player.
  if (!sessions.CurrentSession()) {
    // The auth token is passed as empty because only the refresh token will be used, so the player
    // must be the one named in it.
    const std::string storedUserId = NakamaStoredSessionEligibility::StoredUserId("", refreshToken);
    needs_.legacyMigration->NoteLaunch(true, storedUserId);
    SessionOwnerRecord& owner = sessions.TokenStore().Owner();
    // While the id is held, BeginSave and CompleteSave leave the owner record alone. The mismatch
    // is therefore still visible to the first sign-in, even if the renewed tokens are saved before
    // it.
    if (owner.WasOverwrittenByOlderBuild(storedUserId)) owner.Hold(storedUserId);  // decided by the first sign-in
  }
  // Captures copies, so that the request does not depend on this coroutine's variables if it
  // outlasts the time limit.
  const auto ask = [refresher = needs_.refresher, refreshToken](Token limit) {
    return refresher->RefreshAsync(refreshToken, std::move(limit));
  };
  const auto refreshing =
      co_await base::Settled(WithinTimeAsync<SessionRef>(needs_.settings->ResolveInitTimeoutMs(), ask, lifetime));
  const std::exception_ptr error = refreshing.Failure();
  // Only this status means that the token is worthless. After any other error the token may still
  // be good, so the recovery fails rather than signing the device in, which could lead to another
  // player.
  if (HasStatus(error, StatusCode::Unauthenticated)) {
    // The drop checks the generation too, so a late rejection does not remove the token of a newer
    // session.
    if (!sessions.DropRefreshToken(*flight)) co_return SupersededOutcome(*flight);
    NakamaLogger::Auth().Warn("Session recovery refresh was rejected ({}).", base::MessageOf(error));
    co_return std::nullopt;
  }
  const std::string failed = "Session recovery refresh failed: ";
  if (AuthNetworkFailureClassifier::IsLikelyTransientNetworkFailure(error) ||
      AuthNetworkFailureClassifier::IsTransientHttpHandlerCleanupFailure(error)) {
    const std::string summary = AuthNetworkFailureClassifier::Summarize(error);
    co_return Fail(*flight, summary, failed + summary);
  }
  if (error) co_return Fail(*flight, base::MessageOf(error), failed + base::Describe(error));
  // Checked before the installation, since an answer without a token or user id would otherwise
  // replace the current session.
  if (!IsUsableSession(refreshing.Result())) {
    const std::string reason = "Session refresh returned an unusable session.";
    co_return Fail(*flight, reason, failed + reason);
  }
  co_return Install(*flight, refreshing.Result(), Path::Refresh, refreshToken);
}

// Returns the outcome with which the recovery must stop before it signs the device in, or nullopt
// if it may go on. The order counts: a flight that is too late gives the newer session rather than
// a failure. Suppression is a failure with a reason, while a logout, deletion or account switch
// gives an empty outcome, for which no failure is raised.
std::optional<SessionRecoveryOutcome> NakamaSessionRecoveryFlow::FindBlock(const SessionRecoveryFlight& flight,
                                                                           bool wasSuppressed) const {
  if (!needs_.sessions->IsRecoveryCurrent(flight)) return SupersededOutcome(flight);
  // Suppression seen at the start still counts if it has been lifted since. A peek without an
  // answer counts as not suppressed.
  if (wasSuppressed || NakamaAutoAuthSuppress::TryPeekSuppressed().value_or(false)) {
    return Outcome::Failed("Auto-auth is suppressed until explicit login.");
  }
  if (!needs_.sessions->IsDeviceAuthBlocked()) return std::nullopt;
  NakamaLogger::Auth().Info("Session recovery skipped device authentication during logout teardown.");
  return Outcome();
}

base::SharedTask<SessionRecoveryOutcome> NakamaSessionRecoveryFlow::SignDeviceInAsync(Host host, Flight flight,
                                                                                      bool wasSuppressed,
                                                                                      Token lifetime) {
  if (const std::optional<Outcome> blocked = FindBlock(*flight, wasSuppressed)) co_return *blocked;
  if (needs_.legacyMigration->IsPending()) {
    co_return Fail(
        *flight, "Legacy device migration is pending; recovery will not device-auth.",
        "Session recovery will not device-auth while a legacy migration is pending; leaving it to the next boot.");
  }
  if (!host->GetPlatformAuthenticator()) {
    co_return Outcome::Failed("No platform authenticator for device-auth fallback.");
  }
  // AuthenticateDeviceAsync reports trouble by throwing, for example while the API client is not
  // ready. Here that becomes a failed outcome.
  const auto signingIn = co_await base::Settled(AuthenticateDeviceAsync(host, flight, wasSuppressed, lifetime));
  if (signingIn.HasSucceeded()) co_return signingIn.Result();
  const std::string message = base::MessageOf(signingIn.Failure());
  if (base::As<NativeDeviceAuthDrainTimeoutException>(signingIn.Failure())) {
    co_return Fail(*flight, stillFinishing, "Session recovery device-auth drain timed out: " + message);
  }
  co_return Fail(*flight, message, "Session recovery device auth failed: " + base::Describe(signingIn.Failure()));
}

base::SharedTask<SessionRecoveryOutcome> NakamaSessionRecoveryFlow::AuthenticateDeviceAsync(Host host, Flight flight,
                                                                                            bool wasSuppressed,
                                                                                            Token lifetime) {
  // Waits a second time, because a sign-in may have begun while the refresh was waiting for the
  // server.
  co_await WaitForSignInAsync(host);
  if (!needs_.sessions->IsRecoveryCurrent(*flight)) co_return SupersededOutcome(*flight);  // the sign-in was faster
  // A block may begin while this waits for its turn or for the server. Its owner moves the device to another account,
  // or is about to leave this one.
  std::optional<Outcome> blocked;
  const auto signIn = [&, client = host->GetApiClient(),
                       authenticator = host->GetPlatformAuthenticator()](Token limit) {
    // Runs when the operation gets its turn, which may be long after the check in
    // SignDeviceInAsync. The exception only leaves the operation; `blocked` carries the real
    // outcome past it.
    blocked = FindBlock(*flight, wasSuppressed);
    if (blocked) throw base::Cancelled();
    NakamaLogger::Auth().Info("Session recovery could not refresh; trying device authentication.");
    return authenticator->AuthenticateAsyncWithDeviceId(client, std::move(limit));
  };
  const auto signingIn = co_await base::Settled(needs_.deviceAuth->AuthenticateDeviceOperationAsync(signIn, lifetime));
  // A block may also have begun while the server was answering. The session it sent is then not
  // installed.
  if (signingIn.HasSucceeded()) blocked = FindBlock(*flight, wasSuppressed);
  if (blocked) co_return *blocked;
  // A failure without a block also gets here. Result() passes the error on to SignDeviceInAsync,
  // which tells a drain timeout from other failures.
  co_return Install(*flight, signingIn.Result(), Path::DeviceAuthentication);
}

// ---- the new session ----

SessionRecoveryOutcome NakamaSessionRecoveryFlow::Install(const SessionRecoveryFlight& flight,
                                                          const SessionRef& session, Path path,
                                                          const std::string& usedRefreshToken) {
  // Nullopt and an empty id differ: the first means that nothing was installed, the second that
  // nobody was signed in before.
  const auto previousUserId = needs_.sessions->InstallRecovered(flight, session, usedRefreshToken);
  if (!previousUserId) return SupersededOutcome(flight);
  PreferredIdStore::RetireIfOwnedBy(session->UserId, "its account was created or signed in");
  // If nobody was signed in, "" is compared with the new id, so the first player of a launch
  // counts as a change and is announced.
  const bool hasChanged = *previousUserId != session->UserId;
  if (hasChanged) FollowChangeOfUser(*previousUserId, session);
  NakamaLogger::Auth().Info("Session recovered for user: {}", session->UserId);
  return {.Session = session, .UserChanged = hasChanged, .DebugPath = path};
}

// Failures here do not affect the new session. A newer session ends these steps.
void NakamaSessionRecoveryFlow::FollowChangeOfUser(const std::string& previousUserId, const SessionRef& session) const {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  // The session is checked before each step and not just once, since a newer one may arrive
  // between two steps and its player's data must not be cleared.
  const auto step = [&](const char* failed, const std::function<void()>& work) {
    if (!needs_.sessions->IsInstalledSessionCurrent(session)) return;
    try {
      work();
    } catch (...) {
      log.Exception(std::current_exception(), failed);
    }
  };
  const auto& profiles = needs_.playerProfileService;
  if (!previousUserId.empty()) {
    step("Clearing installation id after recovered user change failed", [&] {
      log.Info("Session recovery changed user from {} to {}, clearing installation id", previousUserId,
               session->UserId);
      needs_.identityService->ClearInstallationId();
    });
    step("Clearing player profile cache after recovered user change failed", [&] {
      if (profiles) profiles->ClearCache();
    });
  }
  step("Accepting the player profile owner after recovered user change failed", [&] {
    // The cast gives null both without a profile service and for one that keeps no local data, so
    // neither needs a case of its own.
    const auto kept = std::dynamic_pointer_cast<IPlayerProfileLocalData>(profiles);
    if (kept) kept->AcceptOwner(session->UserId);
  });
  if (!needs_.sessions->IsInstalledSessionCurrent(session)) return;
  needs_.trackerRegistry->NotifyNakamaUserIdReceived(session->UserId,
                                                     NakamaAuthenticatorBuilder::GetPlatformLoginType(), false);
}

base::SharedTask<> NakamaSessionRecoveryFlow::AnnounceAsync(Host host, Flight flight, Outcome outcome) {
  const auto isCurrent = [this, session = outcome.Session] {
    return needs_.sessions->IsInstalledSessionCurrent(session);
  };
  // Must come before the announcement. Code that reacts to the new player may ask for a fresh
  // session; if it joined this flight, which ends only after the announcement, both could wait for
  // each other.
  needs_.sessions->Detach(flight);  // the next caller gets a new flight
  if (!isCurrent()) {
    NakamaLogger::Auth().Debug("Recovered user announcement skipped because a newer session replaced it.");
    Resolve(flight, SupersededOutcome(*flight));
    co_return;
  }
  const auto telling = co_await base::Settled(host->AnnounceRecoveredAsync(outcome.Session));
  // Checked before the failure, because the announcement may have failed just because the session
  // was replaced. The logout below would then hit the newer session.
  if (!isCurrent()) {
    outcome = SupersededOutcome(*flight);
  } else if (telling.Failure()) {
    outcome = Outcome::Failed("Recovered-session cleanup failed: " + base::MessageOf(telling.Failure()));
    NakamaLogger::Auth().Exception(telling.Failure(), outcome.FailureReason);
    // The game may not know this player, so the session is given up. This precedes Resolve, so
    // waiting callers continue only after the logout was requested.
    host->Logout();
  }
  Resolve(flight, outcome);
}

// ---- results ----

SessionRecoveryOutcome NakamaSessionRecoveryFlow::SupersededOutcome(const SessionRecoveryFlight& flight) const {
  // Leaves the failure reason empty, so that being overtaken raises no failure event.
  return {.Session = needs_.sessions->SupersededSession(flight), .DebugPath = Path::Superseded};
}

SessionRecoveryOutcome NakamaSessionRecoveryFlow::Fail(const SessionRecoveryFlight& flight, const std::string& reason,
                                                       const std::string& warning) const {
  // An error of a late flight may be a mere effect of the change that overtook it, so it is
  // neither logged as a warning nor reported.
  if (!needs_.sessions->IsRecoveryCurrent(flight)) return SupersededOutcome(flight);
  NakamaLogger::Auth().Warn(warning);
  return Outcome::Failed(reason);
}

void NakamaSessionRecoveryFlow::Resolve(const Flight& flight, const Outcome& outcome) {
  // A flight can get here twice, for example when RunAsync handles an error thrown after the
  // result was given. The first outcome stands.
  if (!flight->TryClaimResolution()) return;
  SessionRecoveryDiagnostics& diagnostics = *needs_.sessions->Diagnostics();
  diagnostics.RecordOutcome(flight->DebugSequence, outcome.DebugPath, outcome.FailureReason);
  diagnostics.RecordFinished(flight->DebugSequence);
  // Callers get only the session, so a failure, a block and a sign-out all look like null to them.
  // The diagnostics and the event carry the reason.
  flight->Completion.TrySucceed(outcome.Session);
  needs_.sessions->Detach(flight);
  // Comes after Detach, so that a subscriber who asks for a session gets a new flight and not the
  // one that has just failed.
  if (!outcome.FailureReason.empty()) NotifySessionRecoveryFailed(outcome.FailureReason);
}

void NakamaSessionRecoveryFlow::NotifySessionRecoveryFailed(const std::string& reason) const {
  // Makes StartRecoveryOnMainThread post a recovery that a subscriber requests. Run directly, a
  // recovery that fails at once would notify the same subscriber again, deeper in the stack each
  // time.
  ++failureNotifyDepth;
  RaiseLogged(OnSessionRecoveryFailed, NakamaLogger::Auth(), "OnSessionRecoveryFailed subscriber threw", reason);
  --failureNotifyDepth;
}

}  // namespace server
