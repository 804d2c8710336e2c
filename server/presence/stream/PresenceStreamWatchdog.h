#pragma once
#include <functional>

#include "server/presence/IPresenceStreamHost.h"
#include "server/presence/stream/PresenceStreamIncidentTracker.h"

namespace server {

// Ends a connection on which the server is silent for too long.
class PresenceStreamWatchdog : public std::enable_shared_from_this<PresenceStreamWatchdog> {
 public:
  static constexpr double FirstMessageTimeout = 15, ReadIdleTimeout = 65, Interval = 5;  // seconds
  PresenceStreamWatchdog(std::weak_ptr<IPresenceStreamHost> host,
                         std::shared_ptr<PresenceStreamIncidentTracker> incidents, std::function<int()> connects);

  // Never succeeds: fails when the connection must be closed, or ends cancelled.
  base::FreeTask<> RunAsync(PresenceConnectionRef connection, base::CancellationToken token);

 private:
  const std::weak_ptr<IPresenceStreamHost> host_;
  const std::shared_ptr<PresenceStreamIncidentTracker> incidents_;
  const std::function<int()> connects_;
};

}  // namespace server
