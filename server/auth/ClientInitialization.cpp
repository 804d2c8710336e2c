/*
 * Runs the start of the client as one task that callers can share. InitializeAsync joins a running
 * start, returns the kept success or launches DriveInitializeCoreAsync, which awaits the steps of
 * InitializeInternalAsync: replay a stored update check, connect, check for updates live, sign the
 * device in. Expected failures of these steps become results rather than exceptions, so KeepResult
 * stores and announces them like a success. generation_ ties a result to its start: Reset and each
 * new start raise it, and a result with an older number is neither kept nor announced.
 */
#include "server/auth/ClientInitialization.h"

#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "sdk/core/PlatformUtils.h"
#include "server/accounts/legacy/LegacyAccountConflictMerger.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/DeviceIdReadinessGate.h"
#include "server/auth/INakamaApiClient.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/calls/ConnectivityAwaiter.h"
#include "server/core/calls/ReadyClient.h"
#include "server/core/calls/TimeLimit.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/RaiseLogged.h"

namespace server {
using sdk::NetworkState;

// The runner is built from needs_, not from the parameter, which has been moved from by then. This
// needs needs_ to stay declared before updateCheckRunner_.
ClientInitialization::ClientInitialization(Needs needs)
    : needs_(std::move(needs)),
      updateCheckRunner_(std::make_shared<NakamaUpdateCheckRunner>(needs_.server, needs_.settings)) {}

// ---- begin and end ----

// The callers that wait for one start.
struct ClientInitialization::Callers {
  // Linked to the lifetime token, so Reset stops the start even while callers still wait for it.
  explicit Callers(const Token& lifetime) : stop({lifetime}) {}
  bool TryAdd(const Token& token) {  // false if all others have cancelled
    // A count of 0 although callers were added before means that the last of them has cancelled
    // and the start is being stopped. A newcomer must not join it, or it would receive that
    // cancellation. For the very first caller givenUp is still empty.
    if (waiting->fetch_add(1) == 0 && !givenUp.empty()) return false;
    // The callback holds its own copies of waiting and stop, so it works even after callers_ has
    // been replaced. With two callers, the first cancellation lowers the count from 2 to 1 and
    // does nothing more; the second finds 1 and stops the start.
    givenUp.push_back(token.OnCancelled([waiting = waiting, stop = stop] {
      if (waiting->fetch_sub(1) == 1) stop.Cancel();
    }));
    return true;
  }
  const base::CancellationSource stop;
  const std::shared_ptr<std::atomic<int>> waiting = std::make_shared<std::atomic<int>>(0);
  std::vector<base::CancellationRegistration> givenUp;
};

base::SharedTask<NakamaInitEventArgs> ClientInitialization::InitializeAsync(Host host, Token token) {
  // callers_ is set together with running_, so it is not null while a start is running.
  if (IsInitializing() && callers_->TryAdd(token)) {
    NakamaLogger::Auth().Debug("Initialization already in progress, awaiting existing task.");
    return running_;
  }
  NakamaAutoAuthSuppress::SetSuppressed(false);
  // Also lets the coming start raise OnInitFinished again, which the signed-out report had used
  // up.
  ClearSignedOutBoot();
  const base::SharedCompletion<NakamaInitEventArgs> ended;
  // Only a success sets isInitialized_, so a call after a failed start runs all steps again.
  if (isInitialized_ && !mustRepeat_ && lastInitResult_) {
    NakamaLogger::Auth().Debug("Already initialized, returning cached result.");
    lastInitResult_->UserId = needs_.sessions->UserId();  // the player may have changed since
    ended.TrySucceed(*lastInitResult_);
    return ended.Task();
  }
  // Must be set before the launch: the coroutine may reach KeepResult, which clears running_,
  // before Forget returns. The return below uses ended for the same reason.
  running_ = ended.Task();
  callers_ = std::make_shared<Callers>(lifetime_.Token());
  callers_->TryAdd(token);
  sdk::Forget(DriveInitializeCoreAsync(std::move(host), ++generation_, callers_->stop, ended));
  return ended.Task();
}

base::SharedTask<> ClientInitialization::DriveInitializeCoreAsync(Host host, int generation,
                                                                  base::CancellationSource stop,
                                                                  base::SharedCompletion<NakamaInitEventArgs> ended) {
  NakamaLogger::Auth().Info("Starting initialization...");
  const InitTask running = InitializeInternalAsync(host, stop.Token());
  co_await base::Settled(running);
  // Example: start 1 is running, Reset raises generation_ to 2 and the next start gets 3. When
  // start 1 ends, 1 differs from 3 and its result is dropped, though its own callers still receive
  // it through ended.
  if (generation != generation_) {
    NakamaLogger::Auth().Debug("Initialization superseded; discarding result.");
  } else if (running.HasSucceeded()) {
    KeepResult(running.Result(), host);
  } else {
    // Reached only if a step threw something that was not turned into a result. Nothing is kept,
    // so the next call starts anew.
    running_ = {};
    needs_.reconnectRetryCoordinator->HandleInitializationResult(std::nullopt, nullptr);
  }
  // Comes last, so that callers who resume find the result of a current start already kept.
  ended.TryEndAs(running);
}

// Subscribers may sign out or start again at once.
void ClientInitialization::KeepResult(const NakamaInitEventArgs& result, const Host& host) {
  // A subscriber of OnInitFinished may call Reset or begin another start. The number then differs,
  // and the rest is skipped, since it would announce an outdated result. All state is stored
  // before the first event for the same reason.
  const int generation = generation_;
  running_ = {};
  lastInitResult_ = result;
  isInitialized_ = result.IsSuccess();
  SetInitFinished();
  if (generation != generation_) return;
  // The weak pointer keeps the coordinator's callback from holding the host alive; if the host is
  // gone, the callback does nothing.
  needs_.reconnectRetryCoordinator->HandleInitializationResult(result, [weak = std::weak_ptr(host)] {
    if (const Host again = weak.lock()) sdk::Forget(again->InitializeAsync());
  });
  LogInitActionHint(result);
  RaiseLogged(OnInitCompletedEvent, NakamaLogger::Auth(), "OnInitCompleted subscriber threw", result);
}

void ClientInitialization::LogInitActionHint(const NakamaInitEventArgs& result) {
  const std::string hint = result.ActionHint();
  if (hint.empty() || result.Result == Result::UpdateRequired) return;
  const std::string text = base::Format("Initialization finished as {} ({}): {} {}", base::NameOf(result.Result),
                                        base::NameOf(result.Code()), result.ErrorMessage, hint);
  // Relies on the order of NakamaInitErrorCode: codes other than None that lie below AuthFailed
  // count as network trouble and are logged as information, the others as warnings. A new code
  // must be placed on the proper side of AuthFailed.
  const bool isOfTheNetwork = result.Result == Result::ConnectionFailed && result.Code() != NakamaInitErrorCode::None &&
                              result.Code() < NakamaInitErrorCode::AuthFailed;
  isOfTheNetwork ? NakamaLogger::Auth().Info(text) : NakamaLogger::Auth().Warn(text);
}

void ClientInitialization::SetInitFinished() {
  // The flag is set before the event is raised, so a subscriber that gets here again does not
  // raise it twice.
  if (std::exchange(isInitFinished_, true)) return;
  RaiseLogged(OnInitFinished, NakamaLogger::Auth(), "OnInitFinished subscriber threw");
}

void ClientInitialization::Reset() {
  needs_.reconnectRetryCoordinator->Disarm();
  CancelInFlightInitialize();
  updateCheckRunner_->ReleaseForcedUpdateWall();
  // The cancelled start may still be winding down. With running_ empty, the next InitializeAsync
  // does not join it.
  running_ = {};
  lastInitResult_ = std::nullopt;
  isInitialized_ = isInitFinished_ = false;
}

void ClientInitialization::CancelInFlightInitialize() {
  // Raised before the cancellation, whose callbacks may carry the old start to its end at once; by
  // then it must count as outdated.
  ++generation_;
  // The new source is in place before the old one is cancelled, so a start begun from a
  // cancellation callback is not cancelled with it.
  CancelLogged(std::exchange(lifetime_, base::CancellationSource()), NakamaLogger::Auth(),
               "Initialization cancellation callback threw");
}

// ---- no start, since the player wants to stay signed out ----

void ClientInitialization::ReportSignedOutAtBoot() {
  // Does nothing once a start is running or has left a result, so it cannot overwrite a real one.
  if (isInitFinished_ || lastInitResult_ || running_) return;
  // A local copy, because a subscriber of OnInitFinished may begin a start and thereby clear
  // lastInitResult_ before the second event is raised. isInitialized_ stays false, so
  // InitializeAsync does not take this result for a finished start.
  const NakamaInitEventArgs result = ResultOf(Result::SignedOut);
  lastInitResult_ = result;  // valid until a subscriber begins a start
  SetInitFinished();
  RaiseLogged(OnInitCompletedEvent, NakamaLogger::Auth(),
              "An OnInitCompleted subscriber threw on the SignedOut boot result", result);
}

void ClientInitialization::ClearSignedOutBoot() {
  if (!lastInitResult_ || lastInitResult_->Result != Result::SignedOut) return;
  lastInitResult_ = std::nullopt;
  isInitFinished_ = false;
}

void ClientInitialization::ReplaceSignedOutBootWithLogin(const std::string& userId) {
  if (!lastInitResult_ || lastInitResult_->Result != Result::SignedOut) return;
  // isInitialized_ is left as it is: a later InitializeAsync still runs the whole start. No event
  // is raised either.
  lastInitResult_ = ResultOf(Result::Success);
  lastInitResult_->UserId = userId;
}

// ---- the steps of a start ----

base::SharedTask<NakamaInitEventArgs> ClientInitialization::InitializeInternalAsync(Host host, Token token) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  needs_.reconnectRetryCoordinator->BeginInitialization();
  const auto resolver = UpdateCheckResolverRegistry::Registered();
  const bool mayReplay = resolver && needs_.settings->updateCheckOncePerVersion;
  const auto cached = mayReplay ? UpdateCheckCache::TryRead(sdk::PlatformUtils::Version()) : std::nullopt;
  // A fresh entry is replayed before connecting and replaces the live check. An older one is kept
  // back and used only if connecting fails. With a limit of 60 minutes, an entry aged 10 minutes
  // takes the first way, one aged 90 the second.
  const bool isFresh = cached && cached->IsFresh(needs_.settings->updateCheckCacheTtlMinutes);
  if (isFresh) {
    log.Info(
        "Update check cache hit (fresh) for version '{}', action={}; replaying through resolver before gRPC / auth.",
        cached->Version, base::NameOf(cached->Response.Action));
    // A replay without an outcome lets the start go on; an outcome ends it here, before the
    // network is used.
    if (const auto blocked = co_await ReplayUpdateCheckAsync(resolver, *cached)) co_return *blocked;
  }
  const auto connecting = co_await base::Settled(ConnectAsync(token));
  if (connecting.Failure()) {
    const NakamaInitEventArgs result = ResultOfConnecting(connecting.Failure(), token.IsCancelled());
    if (cached && !isFresh && !token.IsCancelled()) {  // not after a sign-out, which has just removed the update notice
      log.Info("Server unreachable; falling back to cached update check (age {:.1f} min, action={}).",
               cached->AgeMinutes(), base::NameOf(cached->Response.Action));
      if (const auto blocked = co_await ReplayUpdateCheckAsync(resolver, *cached)) co_return *blocked;
    }
    // The connection failure stands if the replay did not block the start.
    co_return result;
  }
  if (resolver && !isFresh) {
    // A cancellation ends the start, whereas another failure of the check is only logged and does
    // not keep the player from signing in.
    const auto checking = co_await base::Settled(updateCheckRunner_->RunLiveCheckAsync(resolver, token));
    if (checking.WasCancelled()) co_return Cancelled();
    if (checking.HasFailed()) {
      log.Exception(checking.Failure(), "Update check threw; proceeding to device auth.");
    } else if (const auto blocked = checking.Result()) {
      log.Info("Initialization blocked by the update check: {}", base::NameOf(blocked->Result));
      co_return *blocked;
    }
  }
  const auto signingIn = co_await base::Settled(host->StartAuthentificationForDevice(token));
  if (signingIn.Failure()) co_return ResultOfSigningIn(signingIn.Failure(), token.IsCancelled());
  NakamaInitEventArgs success = ResultOf(Result::Success);
  // Read after the sign-in, since the player may be unknown or a different one before it.
  success.UserId = needs_.sessions->UserId();
  co_return success;
}

base::SharedTask<NakamaUpdateCheckRunner::Outcome> ClientInitialization::ReplayUpdateCheckAsync(
    NakamaUpdateCheckRunner::Resolver resolver, UpdateCheckCacheEntry cached) {
  const auto replaying =
      co_await base::Settled(updateCheckRunner_->ConsumeCachedAsync(std::move(resolver), std::move(cached)));
  // A cancellation becomes an outcome as well, so the calling step ends the start instead of
  // connecting or returning the connection failure.
  if (replaying.WasCancelled()) co_return Cancelled();
  co_return replaying.Result();
}

base::SharedTask<> ClientInitialization::ConnectAsync(Token token) {
  const auto& connectivity = needs_.connectivityService;
  if (connectivity && connectivity->CurrentState() != NetworkState::Connected) {
    needs_.reconnectRetryCoordinator->MarkDisconnected();
    const int patience = needs_.settings->authRetryMaxDelayMs;
    NakamaLogger::Auth().Info(
        "Initialization: connectivity reports {}; waiting up to {}ms for Connected before opening the gRPC channel.",
        base::NameOf(connectivity->CurrentState()), patience);
    co_await ConnectivityAwaiter::WaitForConnectedAsync(connectivity, patience, token);
  }
  const auto prepare = [self = shared_from_this()](Token limit) { return self->PrepareAsync(std::move(limit)); };
  // The time limit begins only after the wait for connectivity. With 30000 ms of patience and a
  // limit of 15000 ms, connecting may take about 45 seconds in all.
  co_await WithinTimeAsync<void>(needs_.settings->ResolveInitTimeoutMs(), prepare, token);
}

base::FreeTask<> ClientInitialization::PrepareAsync(Token token) {
  constexpr int keychainSeconds = 10;
  constexpr std::int64_t probeMs = 5000;
  co_await base::AllOf({needs_.sessions->TokenStore().WaitForReadyAsync(token, keychainSeconds),
                        needs_.server->InitializeAsync(needs_.settings->EnvironmentDefinition())});
  // Ends with the start's token or after probeMs, whichever comes first.
  const base::CancellationSource probe({token});
  probe.CancelAfter(probeMs);
  const auto warmUp = [server = needs_.server, limit = probe.Token()] {
    return GetReadyClient<INakamaApiClient>(*server)->WarmupAsync(limit);
  };
  // May fail: a stored session works without this client.
  const auto warmingUp = co_await base::Settled(sdk::InvokeAsync(warmUp));
  // Separates the two reasons for a stopped probe: a cancelled start is passed on as an exception,
  // while the probe's own time limit leads to the warning below. After this line a cancelled probe
  // therefore means that it timed out.
  token.ThrowIfCancelled();
  if (!warmingUp.Failure()) co_return;
  NakamaLogger::Auth().Warn("Warmup probe {} ({}); continuing to device auth, which retries on its own.",
                            probe.IsCancelled() ? base::Format("timed out after {}ms", probeMs) : "failed",
                            AuthNetworkFailureClassifier::Summarize(warmingUp.Failure()));
}

// ---- results of failures ----

NakamaInitEventArgs ClientInitialization::ResultOf(Result result, const std::string& message,
                                                   const std::string& code) const {
  return NakamaInitEventArgs(result, needs_.settings->environment, "", message, "", code);
}

NakamaInitEventArgs ClientInitialization::Cancelled() const {
  NakamaLogger::Auth().Info("Initialization cancelled");
  return ResultOf(Result::Cancelled);
}

NakamaInitEventArgs ClientInitialization::ResultOfConnecting(const std::exception_ptr& failure,
                                                             bool wasCancelled) const {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  // Tested first, because a cancelled start may surface as an error of another type and must not
  // be reported as a connection failure.
  if (wasCancelled) {
    log.Info("Initialization cancelled before device auth: {}", base::TypeNameOf(failure));
    return ResultOf(Result::Cancelled);
  }
  // The code is set directly, since NormalizeErrorCode would depend on the wording of the message.
  if (base::As<base::TimeoutError>(failure)) {
    log.Warn("Initialization pre-auth timed out after {}ms; reporting ConnectionFailed so offline boot can proceed.",
             needs_.settings->ResolveInitTimeoutMs());
    return ResultOf(Result::ConnectionFailed, base::MessageOf(failure), "ConnectionTimeout");
  }
  log.Exception(failure, "Failed to initialize Nakama server");
  return ResultOf(Result::ConnectionFailed, base::MessageOf(failure),
                  AuthNetworkFailureClassifier::NormalizeErrorCode(failure));
}

NakamaInitEventArgs ClientInitialization::ResultOfSigningIn(const std::exception_ptr& failure,
                                                            bool wasCancelled) const {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  const std::string message = base::MessageOf(failure);
  if (wasCancelled || base::As<base::Cancelled>(failure)) return Cancelled();
  // In this case and the next the result carries the common text stillFinishing, and the
  // exception's own message goes to the log only.
  if (base::As<LegacyDeviceAuthenticationTimeoutException>(failure)) {
    log.Warn("Legacy migration device-auth timed out: {}", message);
    return ResultOf(Result::ConnectionFailed, stillFinishing, "ConnectionTimeout");
  }
  if (base::As<NativeDeviceAuthDrainTimeoutException>(failure)) {
    log.Warn("Initialization timed out: {}", message);
    return ResultOf(Result::ConnectionFailed, stillFinishing, "ConnectionTimeout");
  }
  // The sign-in was skipped, not refused, hence ConnectionFailed and not AuthenticationFailed.
  if (base::As<DeviceIdNotReadableException>(failure)) {
    log.Warn("Device authentication skipped this launch: {}", message);
    return ResultOf(Result::ConnectionFailed, message, "ConnectionTimeout");
  }
  if (const auto* exhausted = base::As<AuthRetriesExhaustedException>(failure)) {
    log.Info("Authentication failed: {} Last error: {}. {}", message, exhausted->ErrorCode, exhausted->FailureSummary);
    // The flag stems from IsNetworkOutage and not from the wider IsTransient. A clean-up failure
    // of an HTTP handler that does not also count as an outage thus ends as AuthenticationFailed,
    // although it was worth retrying.
    return ResultOf(exhausted->IsTransientNetworkFailure ? Result::ConnectionFailed : Result::AuthenticationFailed,
                    message, exhausted->ErrorCode);
  }
  // An error outside the groups above counts as a failed authentication and is reported without a
  // code.
  log.Exception(failure, "Authentication failed");
  return ResultOf(Result::AuthenticationFailed, message);
}

}  // namespace server
