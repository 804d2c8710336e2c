#pragma once
#include "server/presence/IPresenceAnalytics.h"

namespace server {

// Reports how well presence works, as events of the client's analytics.
class PresenceKelEventTracker : public IPresenceAnalytics {
 public:
  void TransportReady(PresenceMode configuredMode, PresenceTransport transport, int readyMs, int attempts) override;
  void StreamDropped(PresenceDropReason reason, int uptimeSeconds, int consecutiveFailures) override;
  void StreamRecovered(int downSeconds, int attempts) override;
};

}  // namespace server
