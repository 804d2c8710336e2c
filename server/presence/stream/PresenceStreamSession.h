#pragma once
#include "server/presence/stream/PlannedReconnectThrottle.h"
#include "server/presence/stream/PresenceFriendsDelivery.h"
#include "server/presence/stream/PresenceStreamWatchdog.h"

namespace server {

// Keeps a stream to the server open while it runs. The stream sends the player's presence and receives that of friends.
// After a failure it reconnects, with growing pauses. Thread-safe.
class PresenceStreamSession : public std::enable_shared_from_this<PresenceStreamSession> {
 public:
  static constexpr double HealthyAfter = 30, NotReadyPoll = 1, TeardownTimeout = 8;  // seconds
  PresenceStreamSession(std::shared_ptr<IPresenceStreamClient> client, std::weak_ptr<IPresenceStreamHost> host,
                        std::shared_ptr<IPresenceAnalytics> analytics);  // may be null

  // Keeps the stream open until the token is cancelled, and returns true then. Returns false if the server wants no
  // stream. One run at a time.
  base::FreeTask<bool> RunAsync(base::CancellationToken token);
  bool IsConnected() const { return current_.Get() != nullptr; }
  int Connects() const { return *connects_; }  // the number of attempts to connect

  void ResendCurrent();  // sends the current presence soon, even if it was sent before
  // Sends at once. False if that is impossible.
  base::FreeTask<bool> WriteWithoutAckAsync(PresenceSnapshot snapshot);
  // Replaces the current connection. If this happened less than 30 s ago, waits until these have passed.
  void RequestReconnect();

 private:
  using Connection = PresenceConnectionRef;
  std::shared_ptr<IPresenceStreamHost> Host() const { return IPresenceStreamHost::Existing(host_); }

  base::FreeTask<> RunConnectionAsync(base::CancellationToken run);
  base::FreeTask<> EndConnectionAsync(Connection connection, std::vector<base::AnySharedTask> loops);
  base::FreeTask<> ReadLoopAsync(Connection connection, int friendsGeneration);
  base::FreeTask<> WriteLoopAsync(Connection connection);

  // If `snapshot` is null, sends the one that is current when the write begins. Returns whether it was sent.
  base::FreeTask<bool> SendUpdateAsync(Connection connection, PresenceSnapshot snapshot);
  base::FreeTask<bool> WriteUpdateAsync(Connection connection, PresenceSnapshot snapshot);

  base::FreeTask<> ReconnectLaterAsync(PlannedReconnectThrottle::Plan plan);
  bool CloseForReconnect();

  const std::shared_ptr<IPresenceStreamClient> client_;
  const std::weak_ptr<IPresenceStreamHost> host_;
  const std::shared_ptr<std::atomic<int>> connects_ = std::make_shared<std::atomic<int>>(0);
  const std::shared_ptr<PresenceStreamIncidentTracker> incidents_;
  const std::shared_ptr<PresenceStreamWatchdog> watchdog_;
  const PresenceFriendsDelivery friends_;
  PlannedReconnectThrottle throttle_;
  base::SharedSemaphore changed_{0};  // wakes the write loop
  // The current connection. Null until the player's presence was sent on it.
  base::SharedSlot<PresenceStreamConnectionState> current_;
  // ---- the latest connection, used by the run only ----
  double lastStreamUptime_ = 0;
  bool endedForReconnect_ = false;
};

}  // namespace server
