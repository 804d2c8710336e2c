// A new session in place of one that the server rejects.
#include "base/Errors.h"
#include "base/MainThread.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/AuthFailure.h"
#include "server/auth/NakamaAuthenticationHandler.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NetworkFailure.h"
#include "server/core/TimeLimit.h"

namespace server {

// One try, which everybody shares who asks meanwhile.
struct NakamaAuthenticationHandler::Recovery {
  int generation;                                                     // of the session when it began
  std::string tokenAtStart;                                           // which was rejected
  int number;                                                         // in the diagnostics
  SessionRecoveryDebugPath path = SessionRecoveryDebugPath::Refresh;  // that it takes
  Token lifetime = {};
  SessionRef installed = {};
  bool hasNewUser = false, hasSignedOut = false;
  std::atomic<bool> hasBegun = false;
  base::SharedCompletion<SessionRef> ended;
};

static thread_local int failureNotices = 0;  // being given on this thread

base::SharedTask<SessionRef> NakamaAuthenticationHandler::EnsureFreshSessionAsync(Token token) {
  if (token.IsCancelled()) return base::FailedTask<SessionRef>(std::make_exception_ptr(base::Cancelled(token)));
  std::shared_ptr<Recovery> recovery;
  bool isNew = false;
  {
    const std::lock_guard lock(mutex_);
    isNew = !recovery_ || recovery_->ended.Task().HasEnded();
    if (isNew) {
      recovery_ = std::make_shared<Recovery>();
      recovery_->generation = sessionGeneration_;
      recovery_->tokenAtStart = AuthToken();
      recovery_->number = recoveryDiagnostics_->StartRecovery();
    }
    recovery = recovery_;
  }
  const auto start = [self = shared_from_this(), recovery] {
    if (!recovery->hasBegun.exchange(true)) sdk::Forget(self->RecoverAsync(recovery));
  };
  if (isNew && base::MainThread::IsCurrent() && failureNotices == 0) {
    start();
  } else if (isNew) {
    base::MainThread::Post(start);
    sdk::Forget(GiveUpWhenNotBegunAsync(recovery));
  }
  return base::UnlessCancelled(recovery->ended.Task(), std::move(token));
}

// The main thread may stand still, in the background or at the end.
base::SharedTask<> NakamaAuthenticationHandler::GiveUpWhenNotBegunAsync(std::shared_ptr<Recovery> recovery) {
  constexpr std::int64_t patienceMs = 60000;
  co_await base::EndsWithin(recovery->ended.Task(), patienceMs).Anywhere();
  if (recovery->hasBegun.exchange(true)) co_return;
  Resolve(*recovery,
          base::Format("Session recovery was never dispatched within {}ms; the target context is not pumping.",
                       patienceMs));
}

bool NakamaAuthenticationHandler::IsCurrent(const Recovery& recovery) const {
  const std::lock_guard lock(mutex_);
  return recovery.installed ? session_.load() == recovery.installed : recovery.generation == sessionGeneration_;
}

static std::string ReasonOf(const std::exception_ptr& failure) {
  if (!failure) return "";
  if (base::As<NativeDeviceAuthDrainTimeoutException>(failure)) return stillFinishing;
  return TransientNetworkFailure::IsLikely(failure) ? AuthNetworkFailureClassifier::Summarize(failure)
                                                    : base::MessageOf(failure);
}

base::SharedTask<> NakamaAuthenticationHandler::RecoverAsync(std::shared_ptr<Recovery> recovery) {
  recovery->lifetime = lifetime_.Token();
  NakamaAutoAuthSuppress::IsSuppressed();  // from now on it is known on every thread
  const base::SharedTask<SessionRef> getting = GetNewSessionAsync(recovery);
  co_await base::Settled(getting);
  std::string failure = ReasonOf(getting.Failure());
  if (!failure.empty() && IsCurrent(*recovery)) {
    const bool isRefresh = recovery->path == SessionRecoveryDebugPath::Refresh;
    NakamaLogger::Auth().Warn("Session recovery {} failed: {}", isRefresh ? "refresh" : "device auth", failure);
  }
  if (recovery->hasNewUser && !IsCurrent(*recovery)) {
    NakamaLogger::Auth().Debug("Recovered user announcement skipped because a newer session replaced it.");
  } else if (recovery->hasNewUser) {
    {
      const std::lock_guard lock(mutex_);
      if (recovery_ == recovery) recovery_ = nullptr;  // who asks from now on gets another one
    }
    TellServerOfSession();
    if (!initializing_ || initializing_.HasEnded()) SetInitFinished();
    const base::SharedTask<> telling = NotifyPostAuthenticationAsync(true, recovery->installed);
    co_await base::Settled(telling);
    if (telling.Failure() && IsCurrent(*recovery)) {
      failure = "Recovered-session cleanup failed: " + base::MessageOf(telling.Failure());
      NakamaLogger::Auth().Exception(telling.Failure(), failure);
      recovery->hasSignedOut = true;
      Logout();
    }
  }
  Resolve(*recovery, failure);
}

// Everybody gets the session that is the current one now, if it is a new one, whoever has brought it.
void NakamaAuthenticationHandler::Resolve(Recovery& recovery, const std::string& failure) {
  const bool isSuperseded = !recovery.hasSignedOut && !IsCurrent(recovery);
  const SessionRef current = session_;
  const bool isNew = IsUsableSession(current) && current->Token != recovery.tokenAtStart;
  using Path = SessionRecoveryDebugPath;
  recoveryDiagnostics_->FinishRecovery(recovery.number,
                                       isSuperseded         ? Path::Superseded
                                       : !failure.empty()   ? Path::Failed
                                       : recovery.installed ? recovery.path
                                                            : Path::Skipped,
                                       failure);
  recovery.ended.TrySucceed(isNew ? current : nullptr);
  if (failure.empty() || isNew || isSuperseded) return;
  ++failureNotices;
  OnSessionRecoveryFailed.Raise(failure);
  --failureNotices;
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::GetNewSessionAsync(std::shared_ptr<Recovery> recovery) {
  if (!IsCurrent(*recovery)) co_return nullptr;  // it would use up the next player's refresh token
  SessionRef session = co_await RefreshAsync(recovery);
  if (!session && IsCurrent(*recovery)) {
    recovery->path = SessionRecoveryDebugPath::DeviceAuthentication;
    session = co_await SignDeviceInAgainAsync(recovery);
  }
  if (session) InstallRecovered(*recovery, session);
  co_return session;
}

// None when there is no refresh token, or none that the server still takes.
base::SharedTask<SessionRef> NakamaAuthenticationHandler::RefreshAsync(std::shared_ptr<Recovery> recovery) {
  const SessionRef current = session_;
  std::string refreshToken = current ? current->RefreshToken : "";
  if (refreshToken.empty()) refreshToken = tokenStore_.ReadRefreshToken();
  if (refreshToken.empty()) co_return nullptr;
  const auto ask = [client = GetApiClient(), refreshToken](Token limit) {
    return client->SessionRefreshAsync(refreshToken, std::move(limit));
  };
  const base::SharedTask<SessionRef> refreshing = WithinTimeAsync<SessionRef>(timeoutMs_, ask, recovery->lifetime);
  co_await base::Settled(refreshing);
  if (HasStatus(refreshing.Failure(), StatusCode::Unauthenticated)) {
    const std::lock_guard lock(mutex_);
    if (recovery->generation != sessionGeneration_) co_return nullptr;
    NakamaLogger::Auth().Warn("Session recovery refresh was rejected ({}).", base::MessageOf(refreshing.Failure()));
    tokenStore_.Clear();
    if (current) session_ = std::make_shared<const Session>(current->Token, "", current->UserId);
    co_return nullptr;
  }
  const SessionRef session = refreshing.Result();
  if (!IsUsableSession(session)) throw base::InvalidOperation("Session refresh returned an unusable session.");
  co_return session->RefreshToken.empty()
      ? std::make_shared<const Session>(session->Token, refreshToken, session->UserId)
      : session;
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::SignDeviceInAgainAsync(std::shared_ptr<Recovery> recovery) {
  const auto isBlocked = [this] {
    if (NakamaAutoAuthSuppress::TryPeekSuppressed().value_or(false)) {
      throw base::InvalidOperation("Auto-auth is suppressed until explicit login.");
    }
    if (!IsDeviceAuthBlocked()) return false;
    NakamaLogger::Auth().Info("Session recovery skipped device authentication during logout teardown.");
    return true;
  };
  if (isBlocked()) co_return nullptr;
  if (legacyMigration_->IsPending()) {
    NakamaLogger::Auth().Warn(
        "Session recovery will not device-auth while a legacy migration is pending; leaving it to the next boot.");
    throw base::InvalidOperation("Legacy device migration is pending; recovery will not device-auth.");
  }
  if (authRun_ && !authRun_.HasEnded() && !CurrentSession()) {
    NakamaLogger::Auth().Info("Session recovery is waiting for the in-flight device authentication.");
    co_await base::Settled(authRun_);
    if (!IsCurrent(*recovery)) co_return nullptr;
  }
  co_await deviceAuth_->DrainAsync(recovery->lifetime);
  if (!IsCurrent(*recovery) || isBlocked()) co_return nullptr;
  NakamaLogger::Auth().Info("Session recovery could not refresh; trying device authentication.");
  const SessionRef session = co_await TryDeviceAsync(recovery->lifetime);
  co_return isBlocked() ? nullptr : session;
}

// What goes wrong here costs nobody his new session.
static void FollowOwner(PlayerProfileService& profiles, const std::string& userId) {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  try {
    profiles.ClearCache();
  } catch (...) {
    log.Exception(std::current_exception(), "Clearing player profile cache after recovered user change failed");
  }
  try {
    profiles.AcceptOwner(userId);
  } catch (...) {
    log.Exception(std::current_exception(), "Accepting the player profile owner after recovered user change failed");
  }
}

void NakamaAuthenticationHandler::InstallRecovered(Recovery& recovery, const SessionRef& session) {
  std::string previousUserId;
  {
    const std::lock_guard lock(mutex_);
    if (recovery.generation != sessionGeneration_) return;
    previousUserId = UserId();
    session_ = session;
    ++sessionGeneration_;
    recovery.installed = session;
    tokenStore_.Save(session->Token, session->RefreshToken);
  }
  RetirePreferredId(session->UserId);
  recovery.hasNewUser = previousUserId != session->UserId;
  if (recovery.hasNewUser) {
    if (needs_.playerProfileService) FollowOwner(*needs_.playerProfileService, session->UserId);
    NoteChangeOfUser(previousUserId, session->UserId);
    needs_.trackerRegistry->NotifyNakamaUserIdReceived(session->UserId, providers_.PlatformLoginType, false);
  }
  NakamaLogger::Auth().Info("Session recovered for user: {}", session->UserId);
}

bool NakamaAuthenticationHandler::TryStartSessionReplay(const SessionRef& expected,
                                                        const std::function<void(const std::string&)>& start) {
  if (!start) throw base::ArgumentNullError("startReplay");
  if (!expected || session_.load() != expected || expected->Token.empty()) return false;
  start(expected->Token);
  return session_.load() == expected;
}

}  // namespace server
