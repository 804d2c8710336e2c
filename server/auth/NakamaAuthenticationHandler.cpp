#include "server/auth/NakamaAuthenticationHandler.h"

#include "base/Errors.h"
#include "base/MainThread.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/auth/NakamaAutoAuthSuppress.h"
#include "server/auth/PostAuthenticationHandlerScope.h"
#include "server/auth/PreferredIdStore.h"
#include "server/core/NakamaAnalyticsTracker.h"
#include "server/core/NakamaLogger.h"
#include "server/core/NetworkFailure.h"
#include "server/core/ReadyClient.h"

namespace server {
namespace {
constexpr std::int64_t watchdogMs = 30000;

template <class Needed>
const Needed& Require(const Needed& needed, const char* name) {
  if (!needed) throw base::ArgumentNullError(name);
  return needed;
}
}  // namespace

NakamaAuthenticationHandler::NakamaAuthenticationHandler(Needs needs)
    : needs_(std::move(needs)),
      timeoutMs_((Require(needs_.server, "server"), Require(needs_.settings, "settings"))->ResolveInitTimeoutMs()),
      tokenStore_((Require(needs_.identityService, "identityService"), needs_.keychainService)),
      deviceAuth_(std::make_shared<DeviceAuthOperations>(timeoutMs_)),
      legacyMigration_(
          std::make_shared<LegacyAccountMigration>(LegacyMigrationContext{.server = needs_.server,
                                                                          .settings = needs_.settings,
                                                                          .identityService = needs_.identityService,
                                                                          .deviceAuth = deviceAuth_})),
      rolledBackSessions_({.tokenStore = tokenStore_,
                           .settings = needs_.settings,
                           .identityService = needs_.identityService,
                           .connectivityService = needs_.connectivityService,
                           .trackerRegistry = Require(needs_.trackerRegistry, "trackerRegistry"),
                           .isLegacyMigrationPending = [legacy = legacyMigration_] { return legacy->IsPending(); }}),
      updateCheck_(std::make_shared<NakamaUpdateCheckRunner>(needs_.server, needs_.settings)),
      providers_(needs_.settings, needs_.identityService, needs_.customAuthenticators),
      platformAccounts_(std::make_shared<PlatformAccountTracker>(
          PlatformAccountRecordStore(needs_.keychainService),
          [providers = providers_](NakamaLoginType loginType) {
            return std::dynamic_pointer_cast<IPlatformAccountSource>(providers.GetAuthenticator(loginType));
          },
          needs_.settings)),
      sessionInit_(std::make_shared<SessionInitSender>(needs_.connectivityService,
                                                       [server = needs_.server] { return server->UserId(); })) {}

// ---- who is signed in ----

std::string NakamaAuthenticationHandler::UserId() const {
  const SessionRef session = session_;
  return session ? session->UserId : "";
}
std::string NakamaAuthenticationHandler::AuthToken() const {
  const SessionRef session = session_;
  return session ? session->Token : "";
}
std::string NakamaAuthenticationHandler::UserIdTheGameKnows() const {
  const std::lock_guard lock(mutex_);
  return switchGate_->HasUnannouncedPlayer() ? announcedUserId_ : UserId();
}

std::optional<AnnouncedAccount> NakamaAuthenticationHandler::TryGetAnnouncedAccount() const {
  const std::lock_guard lock(mutex_);
  return FindAnnouncedAccount();
}
std::optional<AnnouncedAccount> NakamaAuthenticationHandler::FindAnnouncedAccount() const {
  const std::string userId = UserId();
  const bool isKnown = scope_ && IsAuthenticated() && scopeUserId_ == userId && announcedUserId_ == userId;
  return isKnown && !IsDeviceAuthBlocked() ? std::optional(AnnouncedAccount{userId, scope_->Token()}) : std::nullopt;
}

// All that are under way share it, and the last one ends it.
struct NakamaAuthenticationHandler::DeviceIdSends {
  ~DeviceIdSends() { ended.TrySucceed(); }
  const base::SharedCompletion<> ended;
};

std::shared_ptr<void> NakamaAuthenticationHandler::TryBeginDeviceIdSend(const AnnouncedAccount& expected) {
  const std::lock_guard lock(mutex_);
  if (FindAnnouncedAccount() != expected) return nullptr;
  auto sends = deviceIdSends_.lock();
  if (!sends) deviceIdSends_ = sends = std::make_shared<DeviceIdSends>();
  return sends;
}

base::SharedTask<> NakamaAuthenticationHandler::DrainDeviceIdSendsAsync(std::int64_t milliseconds) {
  base::SharedTask<> ended;
  {
    const std::lock_guard lock(mutex_);
    if (const auto sends = deviceIdSends_.lock()) ended = sends->ended.Task();
  }
  if (!ended || co_await base::EndsWithin(ended, milliseconds)) co_return;
  NakamaLogger::Auth().Warn("A device-id request was still in flight after {} s; continuing without it.",
                            static_cast<double>(milliseconds) / 1000);
}

std::shared_ptr<INakamaApiClient> NakamaAuthenticationHandler::GetApiClient() const {
  return GetReadyClient<INakamaApiClient>(*needs_.server);
}

base::SharedTask<SessionRef> NakamaAuthenticationHandler::AuthenticateWithPlatformAsyncFromAuthInfo(
    NakamaAuthenticatorInfo info, Token token) {
  const auto authenticator = providers_.GetAuthenticator(info.LoginType);
  if (!authenticator) {
    throw base::InvalidOperation(
        base::Format("Authenticator for {} is not available.", NakamaLoginTypeNames::ToName(info.LoginType)));
  }
  return authenticator->AuthenticateAsync(GetApiClient(), std::move(info), std::move(token));
}

// ---- a new session ----

void NakamaAuthenticationHandler::SetSession(const SessionRef& session) {
  {
    const std::lock_guard lock(mutex_);
    ++sessionGeneration_;
    recovery_ = nullptr;
    session_ = session;
    tokenStore_.Save(session->Token, session->RefreshToken);
  }
  RetirePreferredId(session->UserId);
}

void NakamaAuthenticationHandler::Install(const SessionRef& session) {
  NakamaAutoAuthSuppress::SetSuppressed(false);
  if (lastInitResult_ && lastInitResult_->Result == NakamaInitResult::SignedOut) {
    lastInitResult_ = NakamaInitEventArgs{
        .Result = NakamaInitResult::Success, .Environment = needs_.settings->environment, .UserId = session->UserId};
  }
  if (CurrentSession() != session) SetSession(session);
}

void NakamaAuthenticationHandler::ReplaceSession(const SessionRef& session) {
  if (!session) return NakamaLogger::Auth().Warn("ReplaceSession ignored: null session (ambient session kept).");
  const std::string before = UserId();
  SetSession(session);
  if (!before.empty() && before != session->UserId) CancelPostAuthScope();
}

void NakamaAuthenticationHandler::RetirePreferredId(const std::string& userId) const {
  constexpr auto after = "its account was created or signed in";
  if (base::MainThread::IsCurrent()) return PreferredIdStore::RetireIfOwnedBy(userId, after);
  if (PreferredIdStore::IsHeldIdOf(userId)) {
    base::MainThread::Post([userId] { PreferredIdStore::RetireIfOwnedBy(userId, after); });
  }
}

void NakamaAuthenticationHandler::NoteChangeOfUser(const std::string& previousUserId, const std::string& userId) {
  if (previousUserId.empty() || previousUserId == userId) return;
  NakamaLogger::Auth().Info("UserId changed from {} to {}, clearing installation id", previousUserId, userId);
  needs_.identityService->ClearInstallationId();
}

base::SharedTask<> NakamaAuthenticationHandler::ProcessAuthenticationResult(SessionRef session, bool recovered,
                                                                            std::string previousUserId) {
  if (!IsUsableSession(session)) throw base::InvalidOperation("This is no session.");
  if (previousUserId.empty()) previousUserId = UserId();
  Install(session);
  TellServerOfSession();
  const double begun = std::exchange(authBegun_, 0);
  const int duration = begun > 0 ? static_cast<int>((base::Uptime() - begun) * 1000) : 0;
  needs_.trackerRegistry->NotifyAuthSuccess(providers_.PlatformLoginType, duration, session->UserId, !recovered);
  needs_.trackerRegistry->NotifyNakamaUserIdReceived(session->UserId, providers_.PlatformLoginType, !recovered);
  if (const auto& profiles = needs_.playerProfileService) {
    if (!previousUserId.empty() && previousUserId != session->UserId) profiles->ClearCache();
    profiles->AcceptOwner(session->UserId);
  }
  NoteChangeOfUser(previousUserId, session->UserId);
  SetInitFinished();
  co_await NotifyPostAuthenticationAsync(recovered, session);
}

void NakamaAuthenticationHandler::TellServerOfSession() {
  try {
    sdk::Forget(sessionInit_->SendAsync(GetApiClient()));
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(), "The server could not be told of the session");
  }
}

void NakamaAuthenticationHandler::SetInitFinished() {
  if (!std::exchange(isInitFinished_, true)) OnInitFinished.Raise();
}

// ---- who hears of it ----

base::SharedTask<> NakamaAuthenticationHandler::NotifyPostAuthenticationAsync(bool recovered, SessionRef session) {
  const std::string userId = session->UserId;
  if (!IsAmbientUser(userId)) co_return;
  const Token scope = StartPostAuthScope(userId);
  std::vector<base::AnySharedTask> tasks;
  const auto handlers = OnPostAuthentication.Handlers();  // until their tasks have ended, which may refer to them
  for (const auto& handler : handlers) {
    base::SharedTask<> task;
    const auto inside = PostAuthenticationHandlerScope::Enter(userId);
    try {
      task = handler(userId, recovered, scope);
    } catch (...) {
      const base::SharedCompletion<> failed;
      failed.TryFail(std::current_exception());
      task = failed.Task();
    }
    if (!task) continue;
    sdk::Forget(WatchSubscriberAsync(task, handler.Name(), userId));
    tasks.push_back(task);
  }
  co_await base::AllOf(std::move(tasks));
  if (!IsAuthenticated()) scope.ThrowIfCancelled();  // signed out meanwhile
  if (!scope.IsCancelled() && IsAmbientUser(userId)) Announce(userId, recovered);
}

base::SharedTask<> NakamaAuthenticationHandler::WatchSubscriberAsync(base::SharedTask<> task, std::string name,
                                                                     std::string userId) const {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  if (!co_await base::EndsWithin(task, watchdogMs).Anywhere()) {
    log.Warn("OnPostAuthentication subscriber still running after {}ms (subscriber: {}, userId: {})", watchdogMs, name,
             userId);
    co_await base::Settled(task).Anywhere();
  }
  if (!task.HasFailed()) co_return;
  if (TransientNetworkFailure::IsOffline(task.Failure())) {
    log.Warn("Failed to invoke OnPostAuthentication (network): {}", base::MessageOf(task.Failure()));
  } else {
    log.Exception(task.Failure(), "Failed to invoke OnPostAuthentication");
  }
}

void NakamaAuthenticationHandler::Announce(const std::string& userId, bool recovered) {
  std::string previous;
  {
    const std::lock_guard lock(mutex_);
    previous = std::exchange(announcedUserId_, userId);
  }
  NakamaAnalyticsTracker::SetGamingId(userId);
  if (!previous.empty() && previous != userId) {
    NakamaLogger::Auth().Info("Account changed from {} to {}", previous, userId);
    OnAccountChanged.Raise(previous, userId);
  }
  NakamaLogger::Auth().Info("Auth completed for user: {}, recovered: {})", userId, recovered ? "True" : "False");
  OnAuthenticationCompleted.Raise(userId, recovered);
}

// One for each player: work that was begun for him ends with it.
base::CancellationToken NakamaAuthenticationHandler::StartPostAuthScope(const std::string& userId) {
  std::optional<base::CancellationSource> previous;
  Token token;
  {
    const std::lock_guard lock(mutex_);
    if (scope_ && scopeUserId_ == userId) return scope_->Token();
    previous = std::exchange(scope_, base::CancellationSource());
    scopeUserId_ = userId;
    token = scope_->Token();
  }
  Cancel(previous);
  return token;
}

void NakamaAuthenticationHandler::CancelPostAuthScope() {
  std::optional<base::CancellationSource> scope;
  {
    const std::lock_guard lock(mutex_);
    scope = std::exchange(scope_, std::nullopt);
    scopeUserId_.clear();
  }
  Cancel(scope);
}

void NakamaAuthenticationHandler::Cancel(const std::optional<base::CancellationSource>& scope) {
  try {
    if (scope) scope->Cancel();
  } catch (...) {
    NakamaLogger::Auth().Exception(std::current_exception(), "Post-authentication scope cancellation callback threw");
  }
}

// ---- signing out ----

void NakamaAuthenticationHandler::Logout(bool resetDeviceIdentity) {
  if (authStop_) std::exchange(authStop_, std::nullopt)->Cancel();
  authRun_ = {};
  ++signOutGeneration_;
  {
    const std::lock_guard lock(mutex_);
    session_ = SessionRef();
    ++sessionGeneration_;
    recovery_ = nullptr;
    announcedUserId_.clear();
    tokenStore_.Clear();
  }
  recoveryDiagnostics_->Clear();
  CancelPostAuthScope();
  StopWaitingForNetwork();
  sessionInit_->Disarm();
  updateCheck_->ReleaseForcedUpdateWall();
  std::exchange(lifetime_, base::CancellationSource()).Cancel();
  ++initGeneration_;
  initializing_ = {};
  lastInitResult_ = std::nullopt;
  isInitialized_ = isInitFinished_ = false;
  platformAccounts_->Clear();
  legacyMigration_->ResetServerSupport();
  legacyMigration_->NoteLogout();
  needs_.identityService->ClearInstallationId();
  PreferredIdStore::Rotate("the logout");
  if (resetDeviceIdentity) {
    needs_.identityService->ResetStickyId();
    legacyMigration_->NoteLogout();  // for the new id, too
    NakamaLogger::Auth().Info("Device identity reset: sticky id rotated and authenticators rebuilt");
  }
  NakamaLogger::Auth().Info("User logged out, tokens and installation id cleared");
}

std::shared_ptr<void> NakamaAuthenticationHandler::BlockDeviceAuth() { return Hold(teardowns_); }
std::shared_ptr<void> NakamaAuthenticationHandler::BlockDeviceAuthForPlatformAccountSwitch() { return Hold(switches_); }
std::shared_ptr<void> NakamaAuthenticationHandler::Hold(const Count& count) {
  ++*count;
  return {count.get(), [count](void*) { --*count; }};
}

}  // namespace server
