#pragma once
#include <mutex>
#include <optional>

#include "server/presence/IPresenceAnalytics.h"
#include "server/presence/stream/PresenceStreamConnectionState.h"

namespace server {

// Tells the analytics when an outage of the stream begins, and when a connection has been healthy long enough to end
// the outage. Times are those of IPresenceStreamHost::Now. `connects` counts the connections of the session.
// Thread-safe.
class PresenceStreamIncidentTracker {
 public:
  PresenceStreamIncidentTracker(std::shared_ptr<IPresenceAnalytics> analytics, double healthyAfter);

  void Reset();  // forgets an open outage
  void BeginConnection();
  void NoteClosedByClient(PresenceDropReason reason);
  PresenceDropReason ReasonOfFailure() const;  // for the latest connection

  void Dropped(PresenceDropReason reason, int uptimeSeconds, int consecutiveFailures, double now, int connects);
  void RecoveredIfHealthy(const PresenceStreamConnectionState& connection, double now, int connects);
  void Recovered(double upSince, int connects);  // only the first call after each drop has an effect

 private:
  const std::shared_ptr<IPresenceAnalytics> analytics_;
  const double healthyAfter_;
  mutable std::mutex mutex_;
  std::optional<double> start_;
  int connectsAtStart_ = 0;
  std::optional<PresenceDropReason> closedByClient_;
};

}  // namespace server
