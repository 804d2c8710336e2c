/*
 * Turns signal values into refreshes, with one run open at a time. A signal or a successful
 * refresh may open a run under the mutex; it starts after the lock is released, waits, checks the
 * state again, refreshes and closes itself, which may open the next run for a value that came
 * meanwhile. pending_ marks the open run, and its token tells a run whether it is still the
 * current one. Reset and Dispose take pending_ away and cancel it.
 */
#include "server/offers/remoteconfig/RemoteConfigRefreshTrigger.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "base/Errors.h"
#include "base/SharedTask.h"
#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/offers/remoteconfig/RemoteConfigLogger.h"

namespace server {
using base::FreeTask;
using base::SharedTask;

// NaN is handled first because std::clamp would return it unchanged. -5 gives 0, and 7200 gives
// 3600.
static double ClampSeconds(double seconds) { return std::isnan(seconds) ? 0 : std::clamp(seconds, 0.0, 3600.0); }

double RemoteConfigRefreshTrigger::NextSharedRandom() {
  // The generator is shared by all threads and changes with each draw, hence the lock.
  static std::mutex mutex;
  static std::mt19937 random{std::random_device()()};
  const std::lock_guard lock(mutex);
  return std::uniform_real_distribution(0.0, 1.0)(random);
}

RemoteConfigRefreshTrigger::RemoteConfigRefreshTrigger(std::shared_ptr<IRefreshSignalService> signals, int scope,
                                                       Refresh refresh,
                                                       std::shared_ptr<const RemoteConfigSettingsAsset> settings,
                                                       Wait delay, std::function<double()> random,
                                                       std::function<double()> clock)
    : signals_(base::Given(std::move(signals), "signals")),
      scope_(scope),
      refresh_(base::Given(std::move(refresh), "refresh")),
      settings_(base::Given(std::move(settings), "settings")),
      delay_(delay ? std::move(delay) : base::Delay),
      random_(random ? std::move(random) : NextSharedRandom),
      clock_(clock ? std::move(clock) : base::Uptime) {}

std::shared_ptr<RemoteConfigRefreshTrigger> RemoteConfigRefreshTrigger::Create(
    std::shared_ptr<IRefreshSignalService> signals, int scope, Refresh refresh,
    std::shared_ptr<const RemoteConfigSettingsAsset> settings, Wait delay, std::function<double()> random,
    std::function<double()> clock) {
  const std::shared_ptr<RemoteConfigRefreshTrigger> trigger(
      new RemoteConfigRefreshTrigger(std::move(signals), scope, std::move(refresh), std::move(settings),
                                     std::move(delay), std::move(random), std::move(clock)));
  // Subscribed here and not in the constructor, where no shared pointer to the object exists yet.
  trigger->signals_->OnRefreshSignal.Add<&RemoteConfigRefreshTrigger::OnRefreshSignal>(trigger);
  return trigger;
}

bool RemoteConfigRefreshTrigger::NeedsRefresh() const {
  // With baseline "a", a signal "b" needs a refresh. Once "b" has been attempted it does not, even
  // if the attempt failed, until another value arrives.
  return lastSuccessAt_ && !latest_.empty() && latest_ != baseline_ && latest_ != lastAttempted_;
}

double RemoteConfigRefreshTrigger::SecondsLeftOfInterval() const {
  const double interval = ClampSeconds(settings_->serverSignalMinIntervalSeconds);
  // Needs lastSuccessAt_, which NeedsRefresh has checked for the callers. Interval 60, success at
  // 100 and clock 130 leave 30 seconds.
  return std::max(0.0, interval - (clock_() - *lastSuccessAt_));
}

std::optional<RemoteConfigRefreshTrigger::ScheduledRun> RemoteConfigRefreshTrigger::TryBeginSchedule() {
  if (!NeedsRefresh() || pending_ || isDisposed_) return {};
  const double jitter = std::clamp(random_(), 0.0, 1.0) * ClampSeconds(settings_->serverSignalMaxDelaySeconds);
  pending_.emplace();
  // The longer wait applies, not the sum: 10 seconds of jitter and 30 left of the interval give
  // 30.
  return ScheduledRun{std::max(jitter, SecondsLeftOfInterval()), pending_->Token()};
}

void RemoteConfigRefreshTrigger::Start(const std::optional<ScheduledRun>& run) {
  // Call without the lock, since the run enters methods that take it.
  if (run) sdk::Forget(RunAsync(*run));
}

void RemoteConfigRefreshTrigger::OnRefreshSignal(int scope, const std::string& value) {
  if (scope != scope_) return;
  std::optional<ScheduledRun> run;
  {
    const std::lock_guard lock(mutex_);
    // Stored even if no run can start now; a waiting run or the next success picks it up.
    latest_ = value;
    run = TryBeginSchedule();
  }
  Start(run);
}

FreeTask<> RemoteConfigRefreshTrigger::RunAsync(ScheduledRun run) {
  const auto refreshing = co_await base::Settled(WaitAndRefreshAsync(run));
  if (refreshing.HasFailed()) {
    RemoteConfigLog().Warn("Server-signalled remote config refresh failed: {}", base::Describe(refreshing.Failure()));
  }
  // Reached after a failure too. Otherwise pending_ would stay set and block later runs.
  Start(CompleteRun(run.token));
}

FreeTask<> RemoteConfigRefreshTrigger::WaitAndRefreshAsync(ScheduledRun run) {
  std::optional<double> wait = run.delay;
  do {
    // Rounded up, so that 0.0004 seconds wait 1 ms instead of 0 and the loop does not spin on a
    // small remainder.
    const SharedTask<> waiting = delay_(static_cast<std::int64_t>(std::ceil(*wait * 1000)), run.token);
    if (waiting.HasEnded()) co_await base::OnWorker();  // do not run the refresh inside the caller's signal
    co_await waiting;
    // Another refresh may have succeeded during the wait and restarted the interval; the loop then
    // waits for what is left.
    wait = DecideAtFireTime(run.token);
    if (!wait) co_return;
  } while (*wait > 0);
  RemoteConfigLog().Info("Remote config refreshing now (server signal).");
  co_await refresh_(run.token);
}

std::optional<double> RemoteConfigRefreshTrigger::DecideAtFireTime(const Token& token) {
  const std::lock_guard lock(mutex_);
  if (!pending_ || pending_->Token() != token || !NeedsRefresh()) return {};
  const double left = SecondsLeftOfInterval();
  // Recorded under the lock before the refresh starts, so a failure cannot repeat the same value.
  if (left <= 0) lastAttempted_ = latest_;
  return left;
}

std::optional<RemoteConfigRefreshTrigger::ScheduledRun> RemoteConfigRefreshTrigger::CompleteRun(const Token& token) {
  const std::lock_guard lock(mutex_);
  // After a Reset, pending_ may belong to a newer run, which an old one must not close.
  if (!pending_ || pending_->Token() != token) return {};
  pending_.reset();
  return TryBeginSchedule();
}

void RemoteConfigRefreshTrigger::OnRefreshSucceeded(const std::string& refreshToken, int generation) {
  std::optional<ScheduledRun> run;
  {
    const std::lock_guard lock(mutex_);
    if (generation < resetGeneration_) return;
    baseline_ = refreshToken;
    // Kept if it equals the latest signal: should the server still report an older token, the same
    // signal would otherwise cause refresh after refresh.
    if (lastAttempted_ != latest_) lastAttempted_.clear();
    lastSuccessAt_ = clock_();
    run = TryBeginSchedule();
  }
  Start(run);
}

std::optional<base::CancellationSource> RemoteConfigRefreshTrigger::ResetState() {
  // latest_ survives, so a signal from before the reset can still count after the next success.
  baseline_.clear();
  lastAttempted_.clear();
  lastSuccessAt_.reset();
  return std::exchange(pending_, std::nullopt);
}

void RemoteConfigRefreshTrigger::Reset(int generation) {
  std::optional<base::CancellationSource> pending;
  {
    const std::lock_guard lock(mutex_);
    resetGeneration_ = std::max(resetGeneration_, generation);
    pending = ResetState();
  }
  // Cancelled outside the lock, because cancelling may resume code that takes it.
  if (pending) pending->Cancel();
}

void RemoteConfigRefreshTrigger::Dispose() {
  signals_->OnRefreshSignal.Remove<&RemoteConfigRefreshTrigger::OnRefreshSignal>(this);
  std::optional<base::CancellationSource> pending;
  {
    const std::lock_guard lock(mutex_);
    // Stops a signal that was already being delivered when the subscription was removed.
    isDisposed_ = true;
    pending = ResetState();
  }
  if (pending) pending->Cancel();
}

}  // namespace server
