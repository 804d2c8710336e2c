#pragma once
#include "server/presence/stream/PlannedReconnectThrottle.h"
#include "server/presence/stream/PresenceFriendsDelivery.h"
#include "server/presence/stream/PresenceStreamWatchdog.h"

namespace server {

// Keeps a stream to the server open while it runs: it carries the player's presence there and that of the friends back.
// A broken one is opened again, after longer and longer pauses. From any thread.
class PresenceStreamSession : public std::enable_shared_from_this<PresenceStreamSession> {
 public:
  static constexpr double HealthyAfter = 30, NotReadyPoll = 1, TeardownTimeout = 8;  // seconds
  PresenceStreamSession(std::shared_ptr<IPresenceStreamClient> client, std::weak_ptr<IPresenceStreamHost> host,
                        std::shared_ptr<IPresenceAnalytics> analytics);  // which may be none

  // True when the token has ended it, false when the server wants no stream. One run at a time.
  base::SharedTask<bool> RunAsync(base::CancellationToken token);
  bool IsConnected() const { return current_.Get() != nullptr; }
  int Connects() const { return *connects_; }  // how often it was opened

  void ResendCurrent();  // soon, also when it was sent before
  // At once; false when that could not be done.
  base::SharedTask<bool> WriteWithoutAckAsync(PresenceSnapshot snapshot);
  void RequestReconnect();  // opens another connection in place of the current one, every 30 s at most

 private:
  using Connection = PresenceConnectionRef;
  std::shared_ptr<IPresenceStreamHost> Host() const { return IPresenceStreamHost::Existing(host_); }

  base::SharedTask<> RunConnectionAsync(base::CancellationToken run);
  base::SharedTask<> EndConnectionAsync(Connection connection, std::vector<base::AnySharedTask> loops);
  base::SharedTask<> ReadLoopAsync(Connection connection, int friendsGeneration);
  base::SharedTask<> WriteLoopAsync(Connection connection);

  // Without a snapshot the current one, when its turn has come. Gives whether the server has it.
  base::SharedTask<bool> SendUpdateAsync(Connection connection, PresenceSnapshot snapshot);
  base::SharedTask<bool> WriteUpdateAsync(Connection connection, PresenceSnapshot snapshot);

  base::SharedTask<> ReconnectLaterAsync(PlannedReconnectThrottle::Plan plan);
  bool CloseForReconnect();

  const std::shared_ptr<IPresenceStreamClient> client_;
  const std::weak_ptr<IPresenceStreamHost> host_;
  const std::shared_ptr<std::atomic<int>> connects_ = std::make_shared<std::atomic<int>>(0);
  const std::shared_ptr<PresenceStreamIncidentTracker> incidents_;
  const std::shared_ptr<PresenceStreamWatchdog> watchdog_;
  const PresenceFriendsDelivery friends_;
  PlannedReconnectThrottle throttle_;
  base::SharedSemaphore changed_{0};                         // wakes the write loop
  base::SharedSlot<PresenceStreamConnectionState> current_;  // once the player's presence has been sent on it
  // ---- of the latest connection, for the run alone ----
  double lastStreamUptime_ = 0;
  bool endedForReconnect_ = false;
};

}  // namespace server
