/*
 * Runs the heartbeat under a cancellation source of its own. StartAsync lets the former run settle
 * before it starts the next, so two runs don't overlap; Cancel takes the source away and doesn't
 * wait for the end.
 */
#include "server/presence/PresenceHeartbeatBridge.h"

#include "sdk/core/AsyncExtensions.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

base::FreeTask<> PresenceHeartbeatBridge::StartAsync(base::CancellationToken token) {
  if (IsRunning() || token.IsCancelled()) co_return;
  co_await base::Settled(Completion());
  const base::CancellationSource stop({token});
  {
    const std::lock_guard lock(mutex_);
    stop_ = stop;
  }
  // Started without the lock, so that a heartbeat that calls IsRunning or Cancel can't block on
  // the mutex.
  const base::SharedTask<> run = RunAsync(stop.Token());
  const std::lock_guard lock(mutex_);
  run_ = run;
}

base::FreeTask<> PresenceHeartbeatBridge::RunAsync(base::CancellationToken token) {
  const auto running = co_await base::Settled(sdk::InvokeAsync([this, token] { return runHeartbeat_(token); }));
  // A cancelled run ends without a warning. After a failure stop_ stays set, so StartAsync does
  // nothing until Cancel is called.
  if (!running.HasFailed()) co_return;
  NakamaLogger::Presence().Warn("Presence heartbeat during the stream outage stopped: {}",
                                base::Describe(running.Failure()));
}

void PresenceHeartbeatBridge::Cancel() {
  std::optional<base::CancellationSource> stop;
  {
    const std::lock_guard lock(mutex_);
    stop = std::exchange(stop_, std::nullopt);
  }
  if (stop) stop->Cancel();
}

bool PresenceHeartbeatBridge::IsRunning() const {
  const std::lock_guard lock(mutex_);
  return stop_.has_value();
}
base::SharedTask<> PresenceHeartbeatBridge::Completion() const {
  const std::lock_guard lock(mutex_);
  return run_;
}

}  // namespace server
