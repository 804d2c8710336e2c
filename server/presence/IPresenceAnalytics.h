#pragma once
#include <functional>
#include <memory>

#include "server/core/settings/NakamaSettingsAsset.h"

namespace server {

enum class PresenceTransport { None = 0, Heartbeat = 1, Stream = 2, HeartbeatFallback = 3 };
const base::EnumNames& NamesOf(PresenceTransport);
enum class PresenceDropReason { Closed = 0, Error = 1, Watchdog = 2, AckTimeout = 3 };
const base::EnumNames& NamesOf(PresenceDropReason);

// Receives reports about how well presence works. Thread-safe.
class IPresenceAnalytics {
 public:
  virtual ~IPresenceAnalytics() = default;
  virtual void TransportReady(PresenceMode configuredMode, PresenceTransport transport, int readyMs,
                              int attempts) = 0;  // once after each sign-in
  virtual void StreamDropped(PresenceDropReason reason, int uptimeSeconds, int consecutiveFailures) = 0;
  virtual void StreamRecovered(int downSeconds, int attempts) = 0;  // the stream has been healthy again for a while
};

// Calls `tell`, which reports to the analytics. Its exceptions are only logged.
void TellPresenceAnalytics(const std::function<void()>& tell);

class NoPresenceAnalytics : public IPresenceAnalytics {
 public:
  static const std::shared_ptr<IPresenceAnalytics>& Instance();
  void TransportReady(PresenceMode, PresenceTransport, int, int) override {}
  void StreamDropped(PresenceDropReason, int, int) override {}
  void StreamRecovered(int, int) override {}
};

}  // namespace server
