/*
 * Passes presence events on to the analytics tracker as they come. The callers deliver finished
 * numbers in milliseconds or seconds; nothing is measured or stored here, so the calls don't
 * depend on each other. PresenceService uses it when presence is enabled and no other analytics
 * were given.
 */
#include "server/presence/PresenceKelEventTracker.h"

#include "server/core/tracking/NakamaAnalyticsTracker.h"

namespace server {

// Mode and transport are sent by name, so changing a name changes the reported data.
void PresenceKelEventTracker::TransportReady(PresenceMode configuredMode, PresenceTransport transport, int readyMs,
                                             int attempts) {
  NakamaAnalyticsTracker::Send("qb_presence_transport_ready", {{"configured_mode", base::NameOf(configuredMode)},
                                                               {"transport", base::NameOf(transport)},
                                                               {"ready_ms", readyMs},
                                                               {"attempts", attempts}});
}

void PresenceKelEventTracker::StreamDropped(PresenceDropReason reason, int uptimeSeconds, int consecutiveFailures) {
  NakamaAnalyticsTracker::Send(
      "qb_presence_stream_dropped",
      {{"reason", base::NameOf(reason)}, {"uptime_s", uptimeSeconds}, {"consecutive_failures", consecutiveFailures}});
}

void PresenceKelEventTracker::StreamRecovered(int downSeconds, int attempts) {
  NakamaAnalyticsTracker::Send("qb_presence_stream_recovered", {{"down_s", downSeconds}, {"attempts", attempts}});
}

}  // namespace server
