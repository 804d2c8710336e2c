#pragma once
#include <mutex>
#include <optional>

#include "server/core/NakamaSettingsAsset.h"

namespace server {

enum class PresenceTransport { None = 0, Heartbeat = 1, Stream = 2, HeartbeatFallback = 3 };
const base::EnumNames& NamesOf(PresenceTransport);
enum class PresenceDropReason { Closed = 0, Error = 1, Watchdog = 2 };
const base::EnumNames& NamesOf(PresenceDropReason);

// Reports how well presence works as analytics events: one when it stands after a sign-in, one when the stream has
// broken, one when it has been healthy again for a while.
class PresenceIncidents {
 public:
  static void TransportReady(PresenceMode configured, PresenceTransport transport, double seconds, int attempts);
  void Dropped(PresenceDropReason reason, double uptime, int connects);
  void Recovered(double upSince, int connects);  // only the first after each drop counts

 private:
  std::mutex mutex_;
  std::optional<double> droppedAt_;
  int connectsAtDrop_ = 0;
};

}  // namespace server
