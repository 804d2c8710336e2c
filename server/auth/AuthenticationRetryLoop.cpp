/*
 * Runs sign-in attempts or session refreshes in a loop until one yields a usable session, the
 * retries are used up or an error ends the loop at once. A failure passes through the funnel,
 * which classifies and reports it, then BackOff chooses the pause or signals the end.
 * WaitAfterBackOffAsync stretches the pause while the device is offline, and GiveUp logs the end
 * and builds the final exception. Both kinds of work share this path and differ in their texts and
 * in when a failure is logged.
 */
#include "server/auth/AuthenticationRetryLoop.h"

#include "sdk/core/BackOff.h"
#include "server/auth/NakamaSessionTokenStore.h"
#include "server/core/calls/ConnectivityAwaiter.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using sdk::NetworkState;

namespace {
// The placeholders must match the order of the arguments in LogAttempt, RunAsync,
// WaitAfterBackOffAsync and GiveUp. attemptFailed, for example, gets the attempt number, the error
// code, "transient" or "non-transient" and the summary.
struct Texts {
  const char* noSession;
  const char* attemptFailed;
  const char* cleanUpFailed;  // replaces attemptFailed if a login's network client was just being closed
  const char* limitReached;   // logged after more than one attempt; may be null
  const char* retrying;
  const char* waiting;
  const char* gaveUpOnNetwork;
  const char* gaveUp;
  const char* exhausted;
};

constexpr Texts deviceAuthentication = {
    .noSession = "Device authentication returned an unusable session.",
    .attemptFailed = "Auth attempt {} failed ({}, {}): {}",
    .cleanUpFailed = "Auth attempt {} failed in the HTTP handler's clean-up and will be retried: {}",
    .limitReached = "Maximum auth retry attempts ({}) reached, giving up",
    .retrying = "Retrying auth (backoff retry {}/{}) after {}ms back-off",
    .waiting = "Auth retry",
    .gaveUpOnNetwork = "Device authentication failed after {} attempt(s) (transient network failure): {}",
    .gaveUp = "Device authentication failed after {} attempt(s) (max retries: {})",
    .exhausted = "Device authentication retries exhausted (max retries: {})."};

// GiveUp passes the number of attempts and the maximum to gaveUp; the text here uses just the
// first.
constexpr Texts sessionRefresh = {
    .noSession = "SessionRefresh returned no session.",
    .attemptFailed = "Session refresh attempt {} failed ({}, {}): {}",
    .cleanUpFailed = nullptr,
    .limitReached = nullptr,
    .retrying = "Retrying session refresh (backoff retry {}/{}) after {}ms back-off",
    .waiting = "Session refresh retry",
    .gaveUpOnNetwork = "Session refresh failed after {} attempt(s) (transient network failure): {}",
    .gaveUp = "Session refresh failed after {} attempt(s)",
    .exhausted = "Session refresh retries exhausted (max retries: {})."};

const Texts& TextsOf(AuthenticationRetryLoop::Work work) {
  return work == AuthenticationRetryLoop::Work::SessionRefresh ? sessionRefresh : deviceAuthentication;
}

void LogAttempt(const Texts& texts, const AttemptFailure& failure, int attempt) {
  const std::exception_ptr& error = failure.Exception;
  // The null test comes first because a session refresh has no text for this case and uses
  // attemptFailed instead.
  if (texts.cleanUpFailed && AuthNetworkFailureClassifier::IsTransientHttpHandlerCleanupFailure(error)) {
    NakamaLogger::Auth().Warn(texts.cleanUpFailed, attempt, base::MessageOf(error));
    return;
  }
  NakamaLogger::Auth().Warn(texts.attemptFailed, attempt, failure.ErrorCode,
                            failure.IsTransient ? "transient" : "non-transient",
                            AuthNetworkFailureClassifier::Summarize(error));
}
}  // namespace

// Checks the members that are used without a null test later. connectivityService is left out, as
// WaitAfterBackOffAsync copes without it.
AuthenticationRetryLoop::AuthenticationRetryLoop(Needs needs) : needs_(std::move(needs)) {
  base::Given(needs_.setInitFinished, "host");
  base::Given(needs_.settings.get(), "settings");
  base::Given(needs_.failureFunnel.get(), "failureFunnel");
  base::Given(needs_.reconnectRetryCoordinator.get(), "reconnectRetryCoordinator");
}

// The parameters are taken by value because the coroutine still uses them after the caller's
// arguments are gone.
base::SharedTask<SessionRef> AuthenticationRetryLoop::RunAsync(Work work, NakamaLoginType loginType, Attempt attempt,
                                                               Token token, StatusCode finalStatus) {
  const Texts& texts = TextsOf(work);
  const NakamaSettingsAsset& settings = *needs_.settings;
  sdk::BackOff backOff(settings.maxAuthRetries, settings.authRetryBaseDelayMs, settings.authRetryMaxDelayMs);
  for (;;) {
    token.ThrowIfCancelled();
    // Settled keeps a failure as a value, so a thrown error and an unusable session take the same
    // path below.
    const auto trying = co_await base::Settled(attempt());
    if (trying.HasSucceeded() && IsUsableSession(trying.Result())) co_return trying.Result();
    // A success without a usable session becomes an InvalidOperation and is retried like another
    // failure.
    const std::exception_ptr error =
        trying.Failure() ? trying.Failure() : std::make_exception_ptr(base::InvalidOperation(texts.noSession));
    // Read before NextDelayMs: 0 during the first attempt, which is why the logs count attempts as
    // retries + 1.
    const int retries = backOff.RetryCount();
    const bool isLate = base::As<NativeDeviceAuthDrainTimeoutException>(error);
    if (isLate) needs_.failureFunnel->ReportDrainTimeout(loginType, retries);
    // These errors leave before ReportAttemptFailure, so neither OnAuthenticationFailed nor
    // setInitFinished is triggered by them.
    if (isLate || base::As<base::Cancelled>(error) || HasStatus(error, finalStatus)) std::rethrow_exception(error);
    // If the token was cancelled while the attempt ran, its failure is not reported to the game.
    token.ThrowIfCancelled();

    const AttemptFailure failure = needs_.failureFunnel->ReportAttemptFailure(error, loginType, retries);
    // A session refresh logs each failure before the limit is checked. A device authentication
    // logs here only if it will try again, and leaves the last failure to GiveUp.
    const bool isLoggedAtOnce = work == Work::SessionRefresh;
    if (isLoggedAtOnce) LogAttempt(texts, failure, retries + 1);
    // Only the first failure releases the game from waiting. The token is tested again because a
    // subscriber called by ReportAttemptFailure may have cancelled it.
    if (retries == 0 && !token.IsCancelled()) needs_.setInitFinished();
    token.ThrowIfCancelled();  // a subscriber may have signed out
    const int delayMs = backOff.NextDelayMs();
    // A negative delay means that no retry is left.
    if (delayMs < 0) throw GiveUp(work, failure, backOff.MaxRetries());
    if (!isLoggedAtOnce) LogAttempt(texts, failure, retries + 1);
    NakamaLogger::Auth().Info(texts.retrying, backOff.RetryCount(), backOff.MaxRetries(), delayMs);
    co_await WaitAfterBackOffAsync(work, delayMs, token);
  }
}

// The first attempt is not a retry: with maxRetries = 3 the log speaks of 4 attempts. With 0 there
// was no repetition, and limitReached is not logged.
AuthRetriesExhaustedException AuthenticationRetryLoop::GiveUp(Work work, const AttemptFailure& failure,
                                                              int maxRetries) const {
  const Texts& texts = TextsOf(work);
  const int attempts = maxRetries + 1;
  if (texts.limitReached && maxRetries > 0) NakamaLogger::Auth().Warn(texts.limitReached, maxRetries);
  if (failure.IsTransient) {
    NakamaLogger::Auth().Warn(texts.gaveUpOnNetwork, attempts,
                              AuthNetworkFailureClassifier::Summarize(failure.Exception));
  } else {
    NakamaLogger::Auth().Exception(failure.Exception, base::Format(texts.gaveUp, attempts, maxRetries));
  }
  // The text is passed explicitly because the exception's default text speaks of device
  // authentication, which would be wrong for a session refresh.
  return needs_.failureFunnel->BuildExhaustedException(maxRetries, failure, base::Format(texts.exhausted, maxRetries));
}

// Waits for `delayMs`, then until the device is online, but no longer than authRetryMaxDelayMs in all.
base::SharedTask<> AuthenticationRetryLoop::WaitAfterBackOffAsync(Work work, int delayMs, Token token) {
  const int mostMs = needs_.settings->authRetryMaxDelayMs;
  // Taken before the delay, so that the delay uses up part of the time. With a cap of 30000 ms and
  // a delay of 4000 ms, about 26000 ms remain for the connection.
  const base::Date end = ConnectivityAwaiter::StartCycleDeadlineUtc(mostMs);
  co_await base::Delay(delayMs, token);
  const auto& connectivity = needs_.connectivityService;
  if (!connectivity || connectivity->CurrentState() == NetworkState::Connected) co_return;
  // Comes before the test of the remaining time, so the coordinator learns of the lost connection
  // even if there is no time left to wait.
  needs_.reconnectRetryCoordinator->MarkDisconnected();
  const std::int64_t leftMs = ConnectivityAwaiter::RemainingMs(end);
  if (leftMs <= 0) co_return;
  NakamaLogger::Auth().Info("{} waiting on connectivity ({}); up to {}ms remaining in cycle budget (cap {}ms).",
                            TextsOf(work).waiting, base::NameOf(connectivity->CurrentState()), leftMs, mostMs);
  co_await ConnectivityAwaiter::WaitForConnectedAsync(connectivity, leftMs, token);
}

}  // namespace server
