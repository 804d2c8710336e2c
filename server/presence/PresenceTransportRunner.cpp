/*
 * Runs the session's stream first if there is one, and the heartbeat for good once the session
 * returns false. Meanwhile OnStreamDownAsync and OnStreamUp start and stop a bridging heartbeat.
 * The first transport that works is reported once per run, whether by OnStreamUp or by CarryAsync.
 */
#include "server/presence/PresenceTransportRunner.h"

#include "sdk/core/AsyncExtensions.h"

namespace server {
using Transport = PresenceTransport;

// The bridge gets runHeartbeat_, since the argument has been moved from by then.
PresenceTransportRunner::PresenceTransportRunner(std::shared_ptr<PresenceStreamSession> session,
                                                 PresenceHeartbeatBridge::Heartbeat runHeartbeat,
                                                 std::shared_ptr<PresenceDebugView> debugView,
                                                 std::shared_ptr<IPresenceAnalytics> analytics,
                                                 PresenceMode configuredMode, std::function<double()> now)
    : session_(std::move(session)),
      runHeartbeat_(base::Given(std::move(runHeartbeat), "runHeartbeat")),
      debugView_(base::Given(std::move(debugView), "debugView")),
      analytics_(base::Given(std::move(analytics), "analytics")),
      configuredMode_(configuredMode),
      now_(base::Given(std::move(now), "now")),
      bridge_(std::make_shared<PresenceHeartbeatBridge>(runHeartbeat_)) {}

base::FreeTask<> PresenceTransportRunner::RunAsync(base::CancellationToken token) {
  loginStart_ = now_();
  // Connects() keeps counting across runs, so this is subtracted in ReportReady: 3 at the start
  // and 5 when ready make 2 attempts.
  connectsAtLogin_ = session_ ? session_->Connects() : 0;
  readyReported_ = false;
  debugView_->SetTransport(session_ ? Transport::Stream : Transport::Heartbeat);
  // Settled holds a failure back until the view shows None; Result then throws it.
  const auto carrying = co_await base::Settled(CarryAsync(std::move(token)));
  debugView_->SetTransport(Transport::None);
  carrying.Result();
}

base::FreeTask<> PresenceTransportRunner::CarryAsync(base::CancellationToken token) {
  if (session_) {
    const auto streaming = co_await base::Settled(session_->RunAsync(token));
    bridge_->Cancel();
    // Waits for the bridge to end, so that its heartbeat and the one below do not overlap.
    co_await base::Settled(bridge_->Completion());
    if (streaming.Result()) co_return;
  }
  const Transport transport = session_ ? Transport::HeartbeatFallback : Transport::Heartbeat;
  ReportReady(transport);
  debugView_->SetTransport(transport);
  co_await runHeartbeat_(token);
}

void PresenceTransportRunner::ReportReady(Transport transport) {
  if (readyReported_.exchange(true)) return;
  const int attempts = session_ ? session_->Connects() - connectsAtLogin_ : 0;
  const int readyMs = static_cast<int>((now_() - loginStart_) * 1000);
  TellPresenceAnalytics([&] { analytics_->TransportReady(configuredMode_, transport, readyMs, attempts); });
}

void PresenceTransportRunner::OnStreamUp() {
  ReportReady(Transport::Stream);
  if (!bridge_->IsRunning()) return;
  const base::SharedTask<> bridged = bridge_->Completion();
  bridge_->Cancel();
  if (session_) sdk::Forget(ResendAfterAsync(bridged));
}

// Sends the presence again over the stream after the last heartbeat, so that the stream's value wins.
base::FreeTask<> PresenceTransportRunner::ResendAfterAsync(base::SharedTask<> bridged) {
  // A bridge that was cancelled or has failed counts as ended too, so the resend follows in either
  // case.
  co_await base::Settled(bridged);
  session_->ResendCurrent();
}

}  // namespace server
