#include "server/presence/IPresenceAnalytics.h"

namespace server {
ENUM_NAMES(PresenceTransport, None, Heartbeat, Stream, HeartbeatFallback)
ENUM_NAMES(PresenceDropReason, Closed, Error, Watchdog, AckTimeout)

const std::shared_ptr<IPresenceAnalytics>& NoPresenceAnalytics::Instance() {
  static const std::shared_ptr<IPresenceAnalytics> instance = std::make_shared<NoPresenceAnalytics>();
  return instance;
}

}  // namespace server
