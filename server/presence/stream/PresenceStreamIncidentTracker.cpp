/*
 * Turns drops and healthy connections into pairs of analytics events. Dropped stores the start of
 * an outage, and the next Recovered takes it out again, so the session and the watchdog may both
 * report a recovery without counting it twice. The analytics are called after the lock is
 * released.
 */
#include "server/presence/stream/PresenceStreamIncidentTracker.h"

#include <algorithm>

namespace server {
using Tracker = PresenceStreamIncidentTracker;

Tracker::PresenceStreamIncidentTracker(std::shared_ptr<IPresenceAnalytics> analytics, double healthyAfter)
    : analytics_(base::Given(std::move(analytics), "analytics")), healthyAfter_(healthyAfter) {}

void Tracker::Reset() {
  const std::lock_guard lock(mutex_);
  start_ = std::nullopt;
}
void Tracker::BeginConnection() {
  const std::lock_guard lock(mutex_);
  closedByClient_ = std::nullopt;
}
void Tracker::NoteClosedByClient(PresenceDropReason reason) {
  const std::lock_guard lock(mutex_);
  closedByClient_ = reason;
}
PresenceDropReason Tracker::ReasonOfFailure() const {
  const std::lock_guard lock(mutex_);
  // Without a note from the client itself, the failure counts as Error.
  return closedByClient_.value_or(PresenceDropReason::Error);
}

void Tracker::Dropped(PresenceDropReason reason, int uptimeSeconds, int consecutiveFailures, double now, int connects) {
  {
    const std::lock_guard lock(mutex_);
    start_ = now;
    connectsAtStart_ = connects;
  }
  TellPresenceAnalytics([&] { analytics_->StreamDropped(reason, uptimeSeconds, consecutiveFailures); });
}

void Tracker::RecoveredIfHealthy(const PresenceStreamConnectionState& connection, double now, int connects) {
  if (!connection.ReceivedAny() || now - connection.FirstMessageAt() < healthyAfter_) return;
  // The outage ends at the first message, not now, so the healthy wait is not part of its length.
  Recovered(connection.FirstMessageAt(), connects);
}

void Tracker::Recovered(double upSince, int connects) {
  int seconds = 0, attempts = 0;
  {
    const std::lock_guard lock(mutex_);
    if (!start_) return;
    seconds = static_cast<int>(std::max(0.0, upSince - *start_));
    // A drop at 100 s with 3 connects and a first message at 130 s with 5 give 30 s and 2
    // attempts.
    attempts = connects - connectsAtStart_;
    start_ = std::nullopt;
  }
  TellPresenceAnalytics([&] { analytics_->StreamRecovered(seconds, attempts); });
}

}  // namespace server
