#pragma once
#include "server/presence/PresenceDebugView.h"
#include "server/presence/PresenceHeartbeatBridge.h"

namespace server {

// Keeps the player present after a sign-in: over the stream, by the heartbeat while the stream is down, and by the
// heartbeat alone if there is no stream or the server does not want one. Thread-safe.
class PresenceTransportRunner : public std::enable_shared_from_this<PresenceTransportRunner> {
 public:
  PresenceTransportRunner(std::shared_ptr<PresenceStreamSession> session,  // may be null
                          PresenceHeartbeatBridge::Heartbeat runHeartbeat, std::shared_ptr<PresenceDebugView> debugView,
                          std::shared_ptr<IPresenceAnalytics> analytics, PresenceMode configuredMode,
                          std::function<double()> now);

  base::FreeTask<> RunAsync(base::CancellationToken token);  // until the token is cancelled; one run at a time
  bool IsBridging() const { return bridge_->IsRunning(); }

  // ---- call when the stream has broken, or works again ----
  base::FreeTask<> OnStreamDownAsync(base::CancellationToken token) { return bridge_->StartAsync(std::move(token)); }
  void OnStreamUp();

 private:
  base::FreeTask<> CarryAsync(base::CancellationToken token);
  base::FreeTask<> ResendAfterAsync(base::SharedTask<> bridged);
  void ReportReady(PresenceTransport transport);

  const std::shared_ptr<PresenceStreamSession> session_;
  const PresenceHeartbeatBridge::Heartbeat runHeartbeat_;
  const std::shared_ptr<PresenceDebugView> debugView_;
  const std::shared_ptr<IPresenceAnalytics> analytics_;
  const PresenceMode configuredMode_;
  const std::function<double()> now_;
  const std::shared_ptr<PresenceHeartbeatBridge> bridge_;
  // ---- state of the present run ----
  double loginStart_ = 0;
  int connectsAtLogin_ = 0;
  std::atomic<bool> readyReported_ = false;
};

}  // namespace server
