// The way to a session: connect, restore the stored one, or sign this device in.
#include "base/Errors.h"
#include "base/Letters.h"
#include "base/MainThread.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/BackOff.h"
#include "sdk/core/PlatformUtils.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/DeviceIdReadinessGate.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/ConnectivityAwaiter.h"
#include "server/core/NakamaDeviceId.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NetworkFailure.h"
#include "server/core/TimeLimit.h"

namespace server {
using sdk::NetworkState;
using Result = NakamaInitResult;

// ---- the start ----

base::SharedTask<NakamaInitEventArgs> NakamaAuthenticationHandler::InitializeAsync(Token token) {
  if (initializing_ && !initializing_.HasEnded()) {
    NakamaLogger::Auth().Debug("Initialization already in progress, awaiting existing task.");
    return initializing_;
  }
  NakamaAutoAuthSuppress::SetSuppressed(false);
  ClearSignedOutBoot();
  const InitEnd ended;
  if (isInitialized_ && lastInitResult_) {
    NakamaLogger::Auth().Debug("Already initialized, returning cached result.");
    ended.TrySucceed(*lastInitResult_);
    return ended.Task();
  }
  initializing_ = ended.Task();
  sdk::Forget(DriveInitializationAsync(base::CancellationSource({token, lifetime_.Token()}), ended, ++initGeneration_));
  return ended.Task();
}

void NakamaAuthenticationHandler::ClearSignedOutBoot() {
  if (!lastInitResult_ || lastInitResult_->Result != Result::SignedOut) return;
  lastInitResult_ = std::nullopt;
  isInitFinished_ = false;
}

void NakamaAuthenticationHandler::ReportSignedOutAtBoot() {
  if (isInitFinished_ || lastInitResult_ || initializing_) return;
  lastInitResult_ = NakamaInitEventArgs{.Result = Result::SignedOut, .Environment = needs_.settings->environment};
  SetInitFinished();
  OnInitCompleted.Raise(*lastInitResult_);
}

base::SharedTask<> NakamaAuthenticationHandler::DriveInitializationAsync(base::CancellationSource stop, InitEnd ended,
                                                                         int generation) {
  NakamaLogger::Auth().Info("Starting initialization...");
  const InitTask running = RunInitializationAsync(stop.Token());
  co_await base::Settled(running);
  if (generation != initGeneration_) {
    NakamaLogger::Auth().Debug("Initialization superseded; discarding result.");
  } else if (running.HasSucceeded()) {
    KeepResult(running.Result());
  }
  ended.TryEndAs(running);
}

base::SharedTask<NakamaInitEventArgs> NakamaAuthenticationHandler::RunInitializationAsync(Token token) {
  wasOffline_ = needs_.connectivityService && needs_.connectivityService->CurrentState() != NetworkState::Connected;
  const auto resolver = UpdateCheckResolverRegistry::Registered();
  const bool mayReplay = resolver && needs_.settings->updateCheckOncePerVersion;
  const auto cached = mayReplay ? UpdateCheckCache::TryRead(sdk::PlatformUtils::Version()) : std::nullopt;
  const bool isFresh = cached && cached->IsFresh(needs_.settings->updateCheckCacheTtlMinutes);
  if (isFresh) {
    NakamaLogger::Auth().Info(
        "Update check cache hit (fresh) for version '{}', action={}; replaying through resolver before gRPC / auth.",
        sdk::PlatformUtils::Version(), base::NameOf(cached->Response.Action));
    if (const auto blocked = co_await ReplayUpdateCheckAsync(resolver, *cached)) co_return *blocked;
  }
  const base::SharedTask<> connecting = ConnectAsync(token);
  co_await base::Settled(connecting);
  if (connecting.Failure()) {
    const NakamaInitEventArgs result = ResultOf(connecting.Failure(), true, token.IsCancelled());
    if (cached && !isFresh) {
      NakamaLogger::Auth().Info("Server unreachable; falling back to cached update check (age {:.1f} min, action={}).",
                                cached->AgeMinutes(), base::NameOf(cached->Response.Action));
      if (const auto blocked = co_await ReplayUpdateCheckAsync(resolver, *cached)) co_return *blocked;
    }
    co_return result;
  }
  if (resolver && !isFresh) {
    const auto checking = updateCheck_->RunLiveCheckAsync(resolver, token);
    co_await base::Settled(checking);
    if (checking.WasCancelled()) co_return ResultOf(checking.Failure(), true, true);
    if (checking.HasFailed()) {
      NakamaLogger::Auth().Exception(checking.Failure(), "Update check threw; proceeding to device auth.");
    } else if (const auto blocked = checking.Result()) {
      NakamaLogger::Auth().Info("Initialization blocked by the update check: {}", base::NameOf(blocked->Result));
      co_return *blocked;
    }
  }
  const base::SharedTask<> signingIn = StartAuthentificationForDevice(token);
  co_await base::Settled(signingIn);
  if (signingIn.Failure()) co_return ResultOf(signingIn.Failure(), false, token.IsCancelled());
  co_return NakamaInitEventArgs{
      .Result = Result::Success, .Environment = needs_.settings->environment, .UserId = UserId()};
}

base::SharedTask<NakamaUpdateCheckRunner::Outcome> NakamaAuthenticationHandler::ReplayUpdateCheckAsync(
    NakamaUpdateCheckRunner::Resolver resolver, UpdateCheckCacheEntry cached) {
  const auto replaying = updateCheck_->ConsumeCachedAsync(std::move(resolver), std::move(cached));
  co_await base::Settled(replaying);
  if (replaying.WasCancelled()) co_return ResultOf(replaying.Failure(), true, true);
  co_return replaying.Result();
}

base::SharedTask<> NakamaAuthenticationHandler::ConnectAsync(Token token) {
  const auto& connectivity = needs_.connectivityService;
  if (wasOffline_) {
    const int patience = needs_.settings->authRetryMaxDelayMs;
    NakamaLogger::Auth().Info(
        "Initialization: connectivity reports {}; waiting up to {}ms for Connected before opening the gRPC channel.",
        base::NameOf(connectivity->CurrentState()), patience);
    co_await ConnectivityAwaiter::WaitForConnectedAsync(connectivity, patience, token);
  }
  const auto open = [self = shared_from_this()](Token limit) { return self->OpenAsync(std::move(limit)); };
  co_await WithinTimeAsync<void>(timeoutMs_, open, token);
}

base::SharedTask<> NakamaAuthenticationHandler::OpenAsync(Token token) {
  constexpr double keychainSeconds = 10;
  constexpr std::int64_t probeMs = 5000;
  co_await base::AllOf({needs_.keychainService->WaitForReady(keychainSeconds, token),
                        needs_.server->InitializeAsync(needs_.environment)})
      .Anywhere();
  const base::CancellationSource probe({token});
  probe.CancelAfter(probeMs);
  const base::SharedTask<> warmingUp = GetApiClient()->WarmupAsync(probe.Token());
  co_await base::Settled(warmingUp).Anywhere();
  token.ThrowIfCancelled();
  if (!warmingUp.Failure()) co_return;
  NakamaLogger::Auth().Warn("Warmup probe {} ({}); continuing to device auth, which retries on its own.",
                            probe.IsCancelled() ? base::Format("timed out after {}ms", probeMs) : "failed",
                            AuthNetworkFailureClassifier::Summarize(warmingUp.Failure()));
}

// ---- how it ended ----

NakamaInitEventArgs NakamaAuthenticationHandler::ResultOf(const std::exception_ptr& failure, bool wasConnecting,
                                                          bool wasCancelled) const {
  NakamaInitEventArgs result{.Result = Result::AuthenticationFailed,
                             .Environment = needs_.settings->environment,
                             .ErrorMessage = base::MessageOf(failure)};
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (wasCancelled || base::As<base::Cancelled>(failure)) {
    wasConnecting ? log.Info("Initialization cancelled before device auth: {}", base::TypeNameOf(failure))
                  : log.Info("Initialization cancelled");
    result.Result = Result::Cancelled;
    result.ErrorMessage.clear();
  } else if (base::As<base::TimeoutError>(failure) || base::As<DeviceIdNotReadableException>(failure)) {
    const bool isLegacy = base::As<LegacyDeviceAuthenticationTimeoutException>(failure);
    if (wasConnecting) {
      log.Warn("Initialization pre-auth timed out after {}ms; reporting ConnectionFailed so offline boot can proceed.",
               timeoutMs_);
    } else if (base::As<DeviceIdNotReadableException>(failure)) {
      log.Warn("Device authentication skipped this launch: {}", result.ErrorMessage);
    } else {
      log.Warn("{} timed out: {}", isLegacy ? "Legacy migration device-auth" : "Initialization", result.ErrorMessage);
    }
    if (isLegacy || base::As<NativeDeviceAuthDrainTimeoutException>(failure)) result.ErrorMessage = stillFinishing;
    result.Result = Result::ConnectionFailed;
    result.ErrorCode = "ConnectionTimeout";
  } else if (wasConnecting) {
    log.Exception(failure, "Failed to initialize Nakama server");
    result.Result = Result::ConnectionFailed;
    result.ErrorCode = AuthNetworkFailureClassifier::NormalizeErrorCode(failure);
  } else if (const auto* exhausted = base::As<AuthRetriesExhaustedException>(failure)) {
    log.Info("Authentication failed: {} Last error: {}. {}", result.ErrorMessage, exhausted->ErrorCode,
             exhausted->FailureSummary);
    if (exhausted->IsTransientNetworkFailure) result.Result = Result::ConnectionFailed;
    result.ErrorCode = exhausted->ErrorCode;
  } else {
    log.Exception(failure, "Authentication failed");
  }
  return result;
}

void NakamaAuthenticationHandler::KeepResult(const NakamaInitEventArgs& result) {
  lastInitResult_ = result;
  isInitialized_ = result.IsSuccess();
  SetInitFinished();
  RetryWhenOnline(result);
  if (const std::string hint = result.ActionHint(); !hint.empty() && result.Result != Result::UpdateRequired) {
    const std::string text = base::Format("Initialization finished as {} ({}): {} {}", base::NameOf(result.Result),
                                          base::NameOf(result.Code()), result.Message(), hint);
    const bool isOfTheNetwork = result.Result == Result::ConnectionFailed &&
                                result.Code() != NakamaInitErrorCode::None &&
                                result.Code() < NakamaInitErrorCode::AuthFailed;
    isOfTheNetwork ? NakamaLogger::Auth().Info(text) : NakamaLogger::Auth().Warn(text);
  }
  OnInitCompleted.Raise(result);
}

void NakamaAuthenticationHandler::RetryWhenOnline(const NakamaInitEventArgs& result) {
  const bool hasNoConnection = result.Result == Result::ConnectionFailed;
  if (!hasNoConnection && !result.IsSuccess()) return;  // given up by a caller: who waited still does
  StopWaitingForNetwork();
  const auto& connectivity = needs_.connectivityService;
  if (!connectivity || !hasNoConnection || IsAuthenticated()) return;
  const bool isOnline = connectivity->CurrentState() == NetworkState::Connected;
  if (isOnline && !wasOffline_) return;  // nothing has changed that would make another try better
  NakamaLogger::Auth().Info(
      "Initialization failed while offline; will retry InitializeAsync on the next Connected transition.");
  awaitsNetwork_ = true;
  connectivity->OnConnectivityChanged.Add<&NakamaAuthenticationHandler::OnConnectivityChanged>(shared_from_this());
  if (isOnline) {  // it came back meanwhile
    base::MainThread::Post([self = shared_from_this()] { self->OnConnectivityChanged(NetworkState::Connected); });
  }
}

void NakamaAuthenticationHandler::StopWaitingForNetwork() {
  if (!std::exchange(awaitsNetwork_, false)) return;
  needs_.connectivityService->OnConnectivityChanged.Remove<&NakamaAuthenticationHandler::OnConnectivityChanged>(this);
}

void NakamaAuthenticationHandler::OnConnectivityChanged(NetworkState state) {
  if (state != NetworkState::Connected || !awaitsNetwork_) return;
  StopWaitingForNetwork();
  const bool isUnderWay = initializing_ && !initializing_.HasEnded();
  if (IsAuthenticated() || isUnderWay || NakamaAutoAuthSuppress::IsSuppressed()) return;
  NakamaLogger::Auth().Info("Connectivity restored; retrying InitializeAsync.");
  sdk::Forget(InitializeAsync());
}

// ---- the device's account ----

base::SharedTask<> NakamaAuthenticationHandler::StartAuthentificationForDevice(Token token) {
  NakamaAutoAuthSuppress::SetSuppressed(false);
  ClearSignedOutBoot();
  const auto isRunning = [this] { return authRun_ && !authRun_.HasEnded(); };
  if (!isRunning()) {
    const base::SharedTask<> draining = deviceAuth_->DrainAsync(token);
    co_await base::Settled(draining);
    if (base::As<NativeDeviceAuthDrainTimeoutException>(draining.Failure())) SetInitFinished();
    if (draining.Failure()) std::rethrow_exception(draining.Failure());
  }
  if (isRunning()) {
    NakamaLogger::Auth().Debug("Device authentication already in progress, awaiting existing loop.");
    co_await base::UnlessCancelled(authRun_, token);
    co_return;
  }
  const base::CancellationSource stop({token});
  authStop_ = stop;
  const base::SharedTask<> run = authRun_ = AuthenticateAsync(stop.Token());
  co_await base::Settled(run);
  if (authRun_ == run) authRun_ = {};
  if (!run.Failure()) co_return;
  TellWhyItEnded(run.Failure());
  std::rethrow_exception(run.Failure());
}

// Other failures have been told with the attempt that failed.
void NakamaAuthenticationHandler::TellWhyItEnded(const std::exception_ptr& failure) {
  const bool isLegacyLate = base::As<LegacyDeviceAuthenticationTimeoutException>(failure);
  const bool hasNoId =
      base::As<DeviceIdNotReadableException>(failure) && !base::As<StickyIdStoreNotReadyException>(failure);
  if (isLegacyLate || hasNoId) {
    needs_.trackerRegistry->NotifyAuthFailed(providers_.PlatformLoginType, "ConnectionTimeout",
                                             isLegacyLate ? stillFinishing : base::MessageOf(failure), 0);
  }
  if (isLegacyLate || base::As<NativeDeviceAuthDrainTimeoutException>(failure)) SetInitFinished();
}

// What earlier launches have left, and what this one makes of it.
struct NakamaAuthenticationHandler::Launch {
  std::string storedToken, refreshToken;
  std::string storedUserId = {};
  std::string owner = {};            // whose tokens they should be
  std::string discardedUserId = {};  // whose session was given up as one of a rolled-back build
  bool HasStored() const { return !storedToken.empty() || !refreshToken.empty(); }
  bool IsFirst() const { return !HasStored() && discardedUserId.empty(); }
};

NakamaAuthenticationHandler::Launch NakamaAuthenticationHandler::LookBack() {
  Launch launch{tokenStore_.ReadToken(), tokenStore_.ReadRefreshToken()};
  launch.storedUserId = NakamaSessionTokenStore::StoredUserId(launch.storedToken, launch.refreshToken);
  launch.owner = tokenStore_.Owner().Owner();
  launch.discardedUserId = rolledBackSessions_.TakePendingDiscardedUserId(launch.HasStored());
  return launch;
}

base::SharedTask<> NakamaAuthenticationHandler::AuthenticateAsync(Token token) {
  const std::int64_t waited =
      co_await DeviceIdReadinessGate::EnsureStoreReadableAsync(needs_.settings, needs_.identityService, token);
  const auto launch = std::make_shared<Launch>(LookBack());
  const bool isFirstLaunch = launch->IsFirst();
  legacyMigration_->NoteLaunch(launch->HasStored(), launch->storedUserId);
  DeviceIdReadinessGate::NoteLaunch(needs_.settings->useStickyId, launch->HasStored());
  authBegun_ = base::Uptime();
  needs_.trackerRegistry->NotifyAuthStarted(providers_.PlatformLoginType, isFirstLaunch);

  SessionRef session;
  if (launch->HasStored()) session = co_await RestoreStoredSessionAsync(launch, token);
  bool isRecovered = session != nullptr;
  if (!session) {
    co_await DeviceIdReadinessGate::EnsureDeviceIdReadableAsync(needs_.settings, needs_.identityService, waited, token);
    const bool isOfEarlierRelease = legacyMigration_->IsPending();
    if (isOfEarlierRelease) {
      NakamaLogger::Auth().Info(
          "Legacy device id found and migration not yet recorded as complete — authenticating through the legacy "
          "migration.");
    }
    session = co_await SignDeviceInAsync(token);
    const bool isOwnersAgain = !launch->discardedUserId.empty() && session->UserId == launch->owner;
    isRecovered = isOwnersAgain || (isOfEarlierRelease && !isFirstLaunch);
  }
  token.ThrowIfCancelled();  // a sign-out meanwhile has the last word
  const std::string knownUserId = UserId().empty() ? launch->discardedUserId : UserId(),
                    previousUserId = knownUserId.empty() ? session->UserId : knownUserId;
  const auto attemptBefore = legacyMigration_->LastAttempt();
  session = co_await SettleLegacyAccountAsync(session, token);
  co_await FollowPlatformAndTellAsync(session, isRecovered, previousUserId, attemptBefore, token);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::RestoreStoredSessionAsync(std::shared_ptr<Launch> launch,
                                                                                    Token token) {
  SessionOwnerRecord& owner = tokenStore_.Owner();
  const std::string storedUserId = launch->storedUserId;
  const bool isOfOlderBuild = owner.WasOverwrittenByOlderBuild(storedUserId);
  const bool mayBeMint = isOfOlderBuild && rolledBackSessions_.CouldBeRolledBackMint(storedUserId);
  const SessionRef session = co_await RefreshStoredSessionAsync(launch->storedToken, launch->refreshToken, token);
  if (!isOfOlderBuild) co_return session;
  if (!session) {
    launch->discardedUserId = storedUserId;
    if (!mayBeMint) co_return nullptr;
    owner.MarkDiscarded(storedUserId);
    owner.RestoreOwner(launch->owner);
    co_return nullptr;
  }
  const auto self = shared_from_this();
  const RolledBackSessionGuard::Calls calls{
      .readAccount =
          [self](std::string sessionToken, Token limit) {
            return self->needs_.server->GetClient<IAccountClient>()->GetAccountAsync(std::move(limit), sessionToken);
          },
      .authenticateDevice = [self](Token limit) { return self->TryDeviceAsync(std::move(limit)); }};
  const SessionRef replacement = co_await rolledBackSessions_.TryReplaceAsync(session, storedUserId, calls, token);
  if (!replacement) co_return session;
  launch->discardedUserId = session->UserId;
  co_return replacement;
}

// Good for a while yet, or with a new one for the refresh token; none when the server does not take that any more.
base::SharedTask<SessionRef> NakamaAuthenticationHandler::RefreshStoredSessionAsync(std::string storedToken,
                                                                                    std::string refreshToken,
                                                                                    Token token) {
  constexpr double marginSeconds = 300;
  if (storedToken.empty() || refreshToken.empty()) co_return nullptr;
  if (SessionRef session = NakamaSessionTokenStore::BuildLocallyRestorableSession(
          storedToken, refreshToken, base::Date::UtcNow(), marginSeconds)) {
    NakamaLogger::Auth().Info("Restored stored session for user: {}", session->UserId);
    co_return session;
  }
  const auto refresh = [self = shared_from_this(), refreshToken, token] {
    const auto ask = [self, refreshToken](Token limit) {
      return self->GetApiClient()->SessionRefreshAsync(refreshToken, std::move(limit));
    };
    return WithinTimeAsync<SessionRef>(self->timeoutMs_, ask, token);
  };
  const base::SharedTask<SessionRef> refreshing =
      RetryAsync(refresh, {"Session refresh", "Session refresh"}, token, StatusCode::Unauthenticated);
  co_await base::Settled(refreshing);
  if (HasStatus(refreshing.Failure(), StatusCode::Unauthenticated)) {
    NakamaLogger::Auth().Warn("Stored refresh token was rejected ({}); falling back to device authentication.",
                              base::MessageOf(refreshing.Failure()));
    tokenStore_.Clear();
    co_return nullptr;
  }
  const SessionRef fresh = refreshing.Result();
  NakamaLogger::Auth().Info("Session refreshed for user: {}", fresh->UserId);
  if (!fresh->RefreshToken.empty()) co_return fresh;
  co_return std::make_shared<const Session>(fresh->Token, refreshToken, fresh->UserId);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::TryDeviceAsync(Token token) {
  co_await deviceAuth_->DrainAsync(token);
  const auto client = GetApiClient();
  std::function<base::SharedTask<SessionRef>(Token)> signIn;
  if (legacyMigration_->IsPending()) {
    const INakamaApiClient::DeviceLogin login = co_await legacyMigration_->ChooseLoginAsync(client, token);
    if (base::IsBlank(login.deviceId)) throw MissingDeviceIdException(needs_.settings->useStickyId, "settings");
    signIn = [client, login](Token limit) { return client->AuthenticateDeviceAsync(login, std::move(limit)); };
  } else {
    signIn = [client, by = providers_.GetPlatformAuthenticator()](Token limit) {
      return by->AuthenticateAsyncWithDeviceId(client, std::move(limit));
    };
  }
  co_return co_await deviceAuth_->RunAsync(signIn, token);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::SignDeviceInAsync(Token token) {
  return RetryAsync([self = shared_from_this(), token] { return self->TryDeviceAsync(token); },
                    {"Device authentication", "Auth"}, token);
}

// Tries again with longer and longer pauses, but not after an answer of that status. After the first failure nobody has
// to wait for it.
base::SharedTask<SessionRef> NakamaAuthenticationHandler::RetryAsync(Attempt attempt, Work work, Token token,
                                                                     StatusCode finalStatus) {
  const NakamaSettingsAsset& settings = *needs_.settings;
  sdk::BackOff backOff(settings.maxAuthRetries, settings.authRetryBaseDelayMs, settings.authRetryMaxDelayMs);
  for (;;) {
    token.ThrowIfCancelled();
    const int retries = backOff.RetryCount();
    const base::SharedTask<SessionRef> trying = attempt();
    co_await base::Settled(trying);
    if (trying.HasSucceeded() && IsUsableSession(trying.Result())) co_return trying.Result();
    const std::exception_ptr error =
        trying.Failure() ? trying.Failure()
                         : std::make_exception_ptr(base::InvalidOperation("The server's answer is no session."));
    const bool isFinal = base::As<base::Cancelled>(error) || base::As<NativeDeviceAuthDrainTimeoutException>(error) ||
                         HasStatus(error, finalStatus);
    if (base::As<NativeDeviceAuthDrainTimeoutException>(error)) {
      needs_.trackerRegistry->NotifyAuthFailed(providers_.PlatformLoginType, "ConnectionTimeout",
                                               "A previous device authentication is still finishing.", retries);
    }
    if (isFinal) std::rethrow_exception(error);
    ReportFailedAttempt(error, work, retries);
    if (retries == 0) SetInitFinished();

    const int pauseMs = backOff.NextDelayMs();
    if (pauseMs < 0) throw GiveUp(error, work, retries + 1);
    NakamaLogger::Auth().Info("Retrying {} (backoff retry {}/{}) after {}ms back-off", base::ToLower(work.briefly),
                              backOff.RetryCount(), backOff.MaxRetries(), pauseMs);
    co_await PauseAsync(pauseMs, work, token);
  }
}

void NakamaAuthenticationHandler::ReportFailedAttempt(const std::exception_ptr& error, const Work& work, int retries) {
  const std::string code = AuthNetworkFailureClassifier::NormalizeErrorCode(error);
  NakamaLogger::Auth().Warn("{} attempt {} failed ({}, {}): {}", work.briefly, retries + 1, code,
                            TransientNetworkFailure::IsLikely(error) ? "transient" : "non-transient",
                            AuthNetworkFailureClassifier::Summarize(error));
  needs_.trackerRegistry->NotifyAuthFailed(providers_.PlatformLoginType, code, base::MessageOf(error), retries);
  OnAuthenticationFailed.Raise(base::MessageOf(error));
}

AuthRetriesExhaustedException NakamaAuthenticationHandler::GiveUp(const std::exception_ptr& error, const Work& work,
                                                                  int attempts) {
  const AuthRetriesExhaustedException exhausted(
      base::Format("{} retries exhausted (max retries: {}).", work.name, needs_.settings->maxAuthRetries), error);
  if (exhausted.IsTransientNetworkFailure) {
    NakamaLogger::Auth().Warn("{} failed after {} attempt(s) (transient network failure): {}", work.name, attempts,
                              exhausted.FailureSummary);
  } else {
    NakamaLogger::Auth().Exception(error, base::Format("{} failed after {} attempt(s)", work.name, attempts));
  }
  OnAuthenticationFailed.Raise(exhausted.what());
  return exhausted;
}

// For that long, and then until the device is online, but no longer than the longest pause in all.
base::SharedTask<> NakamaAuthenticationHandler::PauseAsync(int pauseMs, Work work, Token token) {
  const int mostMs = needs_.settings->authRetryMaxDelayMs;
  const base::Date end = ConnectivityAwaiter::StartCycleDeadlineUtc(mostMs);
  co_await base::Delay(pauseMs, token);
  const auto& connectivity = needs_.connectivityService;
  if (!connectivity || connectivity->CurrentState() == NetworkState::Connected) co_return;
  wasOffline_ = true;
  const std::int64_t leftMs = ConnectivityAwaiter::RemainingMs(end);
  if (leftMs <= 0) co_return;
  NakamaLogger::Auth().Info("{} retry waiting on connectivity ({}); up to {}ms remaining in cycle budget (cap {}ms).",
                            work.briefly, base::NameOf(connectivity->CurrentState()), leftMs, mostMs);
  co_await ConnectivityAwaiter::WaitForConnectedAsync(connectivity, leftMs, token);
}

}  // namespace server
