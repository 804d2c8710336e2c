#pragma once
#include <functional>
#include <mutex>
#include <optional>

#include "base/SharedTask.h"

namespace server {

// Runs the heartbeat while the stream is down. From any thread.
class PresenceHeartbeatBridge : public std::enable_shared_from_this<PresenceHeartbeatBridge> {
 public:
  using Heartbeat = std::function<base::SharedTask<>(base::CancellationToken token)>;  // until the token ends it
  explicit PresenceHeartbeatBridge(Heartbeat runHeartbeat)
      : runHeartbeat_(base::Given(std::move(runHeartbeat), "runHeartbeat")) {}

  base::SharedTask<> StartAsync(base::CancellationToken token);  // nothing when it runs; does not wait for its end
  void Cancel();
  bool IsRunning() const;  // from a start to the next Cancel
  base::SharedTask<> Completion() const;

 private:
  base::SharedTask<> RunAsync(base::CancellationToken token);
  const Heartbeat runHeartbeat_;
  mutable std::mutex mutex_;
  std::optional<base::CancellationSource> stop_;
  base::SharedTask<> run_ = base::AllOf({});
};

}  // namespace server
