/*
 * Runs the preparing subscribers for a new session, waits for them, looks at the session again and
 * then tells the game. A player's scope ends when it is cancelled or another player's scope
 * replaces it. Requests with the device id share one object, whose destruction tells
 * DrainDeviceIdSendsAsync that they are done. mutex_ guards this state but is released before
 * events are raised and scopes are cancelled, since those callbacks may call back in.
 */
#include "server/auth/AccountAnnouncer.h"

#include <cmath>

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/CancelLogged.h"
#include "server/auth/PostAuthenticationHandlerScope.h"
#include "server/core/NakamaMainThread.h"
#include "server/core/calls/NetworkFailure.h"
#include "server/core/tracking/NakamaAnalyticsTracker.h"
#include "server/core/tracking/NakamaLogger.h"
#include "server/core/tracking/RaiseLogged.h"

namespace server {

// ---- subscribers that prepare something ----

base::SharedTask<> AccountAnnouncer::NotifyPostAuthenticationAsync(bool recovered, SessionRef session) {
  const std::string userId = session->UserId;
  if (!sessions_->IsAmbientUser(userId)) co_return;
  const Token scope = StartPostAuthScope(userId);
  std::vector<base::AnySharedTask> tasks;
  // The handlers are kept until their tasks have ended, since the tasks may refer to them.
  const auto handlers = OnPostAuthentication.Handlers();
  for (const auto& handler : handlers) {
    base::SharedTask<> task;
    // PlatformAccountSwitchIdleGate reads this mark to refuse an account call that would wait for
    // the very announce it is part of.
    const auto inside = PostAuthenticationHandlerScope::Enter(userId);
    try {
      task = handler(userId, recovered, scope);
    } catch (...) {
      // A handler that throws at once counts as a failed task, so the other handlers still run.
      task = base::FailedTask(std::current_exception());
    }
    if (!task) continue;
    sdk::Forget(WatchPostAuthenticationTaskAsync(task, handler.Name(), userId));
    tasks.push_back(task);
  }
  // Settled, because a failure matters only after the check of who is signed in now.
  const auto preparing = co_await base::Settled(base::AllOf(std::move(tasks)));
  const SessionRef current = sessions_->CurrentSession();
  if (current && current->UserId != userId) co_return;  // failures no longer matter, since another player is signed in
  if (preparing.Failure()) std::rethrow_exception(preparing.Failure());
  if (!current) scope.ThrowIfCancelled();  // the player has signed out in the meantime
  // If the same player has signed out and in again, the old scope is cancelled and this ends
  // without an announcement.
  if (current && !scope.IsCancelled()) Announce(userId, recovered, scope);
}

base::SharedTask<> AccountAnnouncer::WatchPostAuthenticationTaskAsync(base::SharedTask<> task, std::string subscriber,
                                                                      std::string userId) const {
  const sdk::LogCategory& log = NakamaLogger::Auth();
  // 0 or less becomes -1, which EndsWithin takes as no limit.
  const std::int64_t patienceMs = PostAuthWatchdogMs > 0 ? PostAuthWatchdogMs : -1;
  if (!co_await base::EndsWithin(task, patienceMs)) {
    log.Warn("OnPostAuthentication subscriber still running after {}ms (subscriber: {}, userId: {})", patienceMs,
             subscriber, userId);
    // Keeps waiting after the warning so that a late failure is logged too.
    co_await base::Settled(task);
  }
  if (!task.HasFailed()) co_return;
  for (const std::exception_ptr& error : task.Failures()) {
    if (TransientNetworkFailure::IsOffline(error)) {
      log.Warn("Failed to invoke OnPostAuthentication (network): {}", base::MessageOf(error));
    } else {
      log.Exception(error, "Failed to invoke OnPostAuthentication");
    }
  }
}

// ---- announcement ----

void AccountAnnouncer::Announce(const std::string& userId, bool recovered, const Token& scope) {
  std::string previous;
  {
    const std::lock_guard lock(mutex_);
    // Replaced before the events, so their subscribers already see the new id. previous is empty
    // at the first announcement and after Reset, and then OnAccountChanged is not raised; a direct
    // change from one player to another raises it.
    previous = std::exchange(announcedUserId_, userId);
  }
  NakamaAnalyticsTracker::SetGamingId(userId);
  if (!previous.empty() && previous != userId) {
    NakamaLogger::Auth().Info("Account changed from {} to {}", previous, userId);
    RaiseLogged(OnAccountChanged, NakamaLogger::Auth(), "OnAccountChanged subscriber threw", previous, userId);
    if (scope.IsCancelled()) return;  // a subscriber has signed the player out, or another player in
  }
  NakamaLogger::Auth().Info("Auth completed for user: {}, recovered: {})", userId, recovered ? "True" : "False");
  RunAccountAnnouncedHook(userId);
  RaiseLogged(OnAuthenticationCompleted, NakamaLogger::Auth(), "OnAuthenticationCompleted subscriber threw", userId,
              recovered);
}

void AccountAnnouncer::RunAccountAnnouncedHook(const std::string& userId) const {
  // The copies of the hook and the id stay valid if the main thread runs this after the method has
  // returned.
  if (OnAccountAnnounced) sdk::Forget(RunOn(mainThread_, [hook = OnAccountAnnounced, userId] { hook(userId); }));
}

std::string AccountAnnouncer::AnnouncedUserId() const {
  const std::lock_guard lock(mutex_);
  return announcedUserId_;
}

std::optional<AnnouncedAccount> AccountAnnouncer::TryGetAnnouncedAccount() const {
  const std::lock_guard lock(mutex_);
  return FindAnnouncedAccount();
}
// Call with mutex_ held. Both ids must match: the scope starts before the announcement, while
// announcedUserId_ may still name the earlier player, and CancelPostAuthScope ends the scope but
// leaves announcedUserId_ as it is.
std::optional<AnnouncedAccount> AccountAnnouncer::FindAnnouncedAccount() const {
  const SessionRef session = sessions_->CurrentSession();
  const bool isKnown = scope_ && session && !session->Token.empty() && scope_->userId == session->UserId &&
                       announcedUserId_ == session->UserId;
  if (!isKnown || sessions_->IsDeviceAuthBlocked()) return std::nullopt;
  return AnnouncedAccount{session->UserId, scope_->end.Token()};
}

// ---- the player's scope: work that was started for the player ends with it ----

base::CancellationToken AccountAnnouncer::StartPostAuthScope(const std::string& userId) {
  std::optional<Scope> previous;
  Token token;
  {
    const std::lock_guard lock(mutex_);
    // The same player keeps the scope, so a repeated sign-in does not cancel work already started
    // for them.
    if (scope_ && scope_->userId == userId) return scope_->end.Token();
    previous = std::exchange(scope_, Scope{userId, {}});
    token = scope_->end.Token();
  }
  CancelScope(previous);
  return token;
}

void AccountAnnouncer::CancelPostAuthScope() {
  std::optional<Scope> scope;
  {
    const std::lock_guard lock(mutex_);
    scope = std::exchange(scope_, std::nullopt);
  }
  CancelScope(scope);
}

void AccountAnnouncer::CancelScope(const std::optional<Scope>& scope) {
  if (!scope) return;
  CancelLogged(scope->end, NakamaLogger::Auth(), "Post-authentication scope cancellation callback threw");
}

void AccountAnnouncer::Reset() {
  {
    const std::lock_guard lock(mutex_);
    announcedUserId_.clear();
  }
  CancelPostAuthScope();
}

// ---- requests with the device id ----

// Shared by all such requests under way; destroyed with the last one.
struct AccountAnnouncer::DeviceIdSends {
  ~DeviceIdSends() { drained.TrySucceed(); }
  const base::SharedCompletion<> drained;
};

std::shared_ptr<void> AccountAnnouncer::TryBeginDeviceIdSend(const AnnouncedAccount& expected) {
  const std::lock_guard lock(mutex_);
  // While device auth is blocked no account is found, so the result is null and a batch under way
  // gets no new requests.
  if (FindAnnouncedAccount() != expected) return nullptr;
  auto sends = deviceIdSends_.lock();
  // The weak pointer does not keep the batch alive, so the first request after the last one has
  // ended starts a new batch.
  if (!sends) deviceIdSends_ = sends = std::make_shared<DeviceIdSends>();
  return sends;
}

base::SharedTask<> AccountAnnouncer::DrainDeviceIdSendsAsync(std::int64_t milliseconds) {
  base::SharedTask<> drained;
  {
    const std::lock_guard lock(mutex_);
    // Takes the task and lets go of sends at once; keeping that pointer would keep the batch alive
    // and drained from completing.
    if (const auto sends = deviceIdSends_.lock()) drained = sends->drained.Task();
  }
  if (!drained || co_await base::EndsWithin(drained, milliseconds)) co_return;
  // Rounds to tenths of a second: 2340 ms gives 23.4, then 23, then 2.3 s.
  NakamaLogger::Auth().Warn("A device-id request was still in flight after {} s; continuing without it.",
                            std::round(static_cast<double>(milliseconds) / 100) / 10);
}

}  // namespace server
