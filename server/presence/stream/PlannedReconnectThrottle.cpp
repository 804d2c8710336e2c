/*
 * Spaces out planned reconnects by Interval: Decide says whether to open now, queue one for later
 * or leave it to the one already queued.
 */
#include "server/presence/stream/PlannedReconnectThrottle.h"

namespace server {
using Decision = PlannedReconnectDecision;

void PlannedReconnectThrottle::Reset(base::CancellationToken runToken) {
  const std::lock_guard lock(mutex_);
  run_ = std::move(runToken);
  last_ = std::nullopt;
}

PlannedReconnectThrottle::Plan PlannedReconnectThrottle::Decide(double now) {
  const std::lock_guard lock(mutex_);
  if (!last_ || now - *last_ >= Interval) return {Decision::OpenNow, run_};
  const bool wasQueued = std::exchange(isQueued_, true);
  // With an Interval of 10 and the last opening at 100, a call at 103 gets a wait of 7. Later
  // calls get AlreadyQueued until Fired or ClearQueued.
  return {wasQueued ? Decision::AlreadyQueued : Decision::QueueLater, run_, Interval - (now - *last_)};
}

void PlannedReconnectThrottle::Opened(double now) {
  const std::lock_guard lock(mutex_);
  last_ = now;
}

void PlannedReconnectThrottle::Fired(double now, bool reopened) {
  const std::lock_guard lock(mutex_);
  if (reopened) last_ = now;
  isQueued_ = false;
}

void PlannedReconnectThrottle::ClearQueued() {
  const std::lock_guard lock(mutex_);
  isQueued_ = false;
}

}  // namespace server
