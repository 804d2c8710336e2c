#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "base/SharedTask.h"

namespace server {

// Keeps the player shown as online while the presence stream (PresenceStreamSession) is down: runs the heartbeat, which
// tells the server again and again that the player is there. Thread-safe, except for parallel calls of StartAsync.
class PresenceHeartbeatBridge : public std::enable_shared_from_this<PresenceHeartbeatBridge> {
 public:
  // Runs until the token is cancelled.
  using Heartbeat = std::function<base::SharedTask<>(base::CancellationToken token)>;
  explicit PresenceHeartbeatBridge(Heartbeat runHeartbeat)
      : runHeartbeat_(base::Given(std::move(runHeartbeat), "runHeartbeat")) {}

  // Does nothing if the heartbeat is running. Waits for the end of a cancelled heartbeat, but not for that of the new
  // one.
  base::FreeTask<> StartAsync(base::CancellationToken token);
  void Cancel();
  bool IsRunning() const;  // true from a start to the next Cancel
  base::SharedTask<> Completion() const;

 private:
  base::FreeTask<> RunAsync(base::CancellationToken token);
  const Heartbeat runHeartbeat_;
  mutable std::mutex mutex_;
  std::optional<base::CancellationSource> stop_;
  base::SharedTask<> run_ = base::AllOf({});
};

}  // namespace server
