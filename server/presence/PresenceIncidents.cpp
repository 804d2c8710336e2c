/*
 * Sends analytics events about presence and measures each outage across two calls. Dropped stores
 * the time and the number of connects; Recovered takes the differences and clears the stored time.
 * The mutex covers these two values, and the events are sent after it is released.
 */
#include "server/presence/PresenceIncidents.h"

#include <algorithm>

#include "base/Time.h"
#include "server/core/NakamaAnalyticsTracker.h"

namespace server {
ENUM_NAMES(PresenceTransport, None, Heartbeat, Stream, HeartbeatFallback)
ENUM_NAMES(PresenceDropReason, Closed, Error, Watchdog)

void PresenceIncidents::TransportReady(PresenceMode configured, PresenceTransport transport, double seconds,
                                       int attempts) {
  NakamaAnalyticsTracker::Send("qb_presence_transport_ready", {{"configured_mode", base::NameOf(configured)},
                                                               {"transport", base::NameOf(transport)},
                                                               {"ready_ms", static_cast<int>(seconds * 1000)},
                                                               {"attempts", attempts}});
}

void PresenceIncidents::Dropped(PresenceDropReason reason, double uptime, int connects) {
  {
    const std::lock_guard lock(mutex_);
    // Another drop before a recovery overwrites this, so the outage then counts from the latest
    // drop.
    droppedAt_ = base::Uptime();
    connectsAtDrop_ = connects;
  }
  NakamaAnalyticsTracker::Send(
      "qb_presence_stream_dropped",
      {{"reason", base::NameOf(reason)}, {"uptime_s", static_cast<int>(uptime)}, {"consecutive_failures", 1}});
}

void PresenceIncidents::Recovered(double upSince, int connects) {
  int seconds = 0, attempts = 0;
  {
    const std::lock_guard lock(mutex_);
    if (!droppedAt_) return;
    // Needs upSince on the clock of base::Uptime. A drop at 100.0 and a stream up since 107.9 give
    // 7; a time before the drop gives 0.
    seconds = static_cast<int>(std::max(0.0, upSince - *droppedAt_));
    // With 5 connects at the drop and 8 now, 3 attempts are reported.
    attempts = connects - connectsAtDrop_;
    droppedAt_ = std::nullopt;
  }
  NakamaAnalyticsTracker::Send("qb_presence_stream_recovered", {{"down_s", seconds}, {"attempts", attempts}});
}

}  // namespace server
