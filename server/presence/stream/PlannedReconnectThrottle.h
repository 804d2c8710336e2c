#pragma once
#include <mutex>
#include <optional>
#include <utility>

#include "base/Cancellation.h"

namespace server {

enum class PlannedReconnectDecision { OpenNow = 0, QueueLater = 1, AlreadyQueued = 2 };

// Keeps the reconnects of PresenceStreamSession::RequestReconnect half a minute apart. Reconnects after a failure do
// not count. One reconnect may wait for its time. Thread-safe.
class PlannedReconnectThrottle {
 public:
  static constexpr double Interval = 30;  // seconds
  struct Plan {
    PlannedReconnectDecision decision = PlannedReconnectDecision::OpenNow;
    base::CancellationToken run = {};  // cancels the wait
    double wait = 0;
  };

  void Reset(base::CancellationToken runToken);  // call for each new run of the session
  Plan Decide(double now);
  void Opened(double now);                // call when the stream was reopened after OpenNow
  void Fired(double now, bool reopened);  // call after the wait of QueueLater
  void ClearQueued();                     // call when that wait was given up

 private:
  std::mutex mutex_;
  base::CancellationToken run_;
  std::optional<double> last_;
  bool isQueued_ = false;
};

}  // namespace server
