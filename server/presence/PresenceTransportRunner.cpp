#include "server/presence/PresenceTransportRunner.h"

#include "base/Time.h"
#include "sdk/core/AsyncExtensions.h"

namespace server {
using Transport = PresenceTransport;

PresenceTransportRunner::PresenceTransportRunner(std::shared_ptr<IPresenceClient> client, PresenceMode mode,
                                                 PresenceHeartbeat::Current current,
                                                 std::shared_ptr<FriendsPresenceService> friends)
    : client_(std::move(client)),
      mode_(mode),
      current_(std::move(current)),
      friends_(std::move(friends)),
      heartbeat_(std::make_shared<PresenceHeartbeat>(client_, current_)) {}

base::SharedTask<> PresenceTransportRunner::RunAsync(base::CancellationToken token) {
  begunAt_ = base::Uptime();
  isReady_ = false;
  bool wantsHeartbeat = true;
  if (mode_ == PresenceMode::Stream) {
    inUse_ = Transport::Stream;
    const auto session = std::make_shared<PresenceStreamSession>(client_, shared_from_this(), friends_);
    session_ = session;
    const base::SharedTask<bool> streaming = session->RunAsync(token);
    co_await base::Settled(streaming).Anywhere();
    co_await EndBridgeAsync().Anywhere();
    wantsHeartbeat = !streaming.Result();
  }
  if (wantsHeartbeat) {
    inUse_ = mode_ == PresenceMode::Stream ? Transport::HeartbeatFallback : Transport::Heartbeat;
    ReportReady(inUse_);
    session_ = std::shared_ptr<PresenceStreamSession>();
    co_await heartbeat_->RunAsync(token).Anywhere();
  }
  session_ = std::shared_ptr<PresenceStreamSession>();
  inUse_ = Transport::None;
}

void PresenceTransportRunner::ReportReady(Transport transport) {
  if (isReady_.exchange(true)) return;
  const auto session = session_.load();
  PresenceIncidents::TransportReady(mode_, transport, base::Uptime() - begunAt_, session ? session->Connects() : 0);
}

void PresenceTransportRunner::OnStreamDown() {
  const std::lock_guard lock(mutex_);
  if (bridgeStop_) return;
  bridgeStop_.emplace();
  bridge_ = heartbeat_->RunAsync(bridgeStop_->Token());
}

void PresenceTransportRunner::OnStreamUp() {
  ReportReady(Transport::Stream);
  sdk::Forget(HandOverToStreamAsync());
}

// The stream has the last word, also when a heartbeat was still under way.
base::SharedTask<> PresenceTransportRunner::HandOverToStreamAsync() {
  if (co_await EndBridgeAsync().Anywhere()) TellCurrent();
}

base::SharedTask<bool> PresenceTransportRunner::EndBridgeAsync() {
  base::SharedTask<> bridge;
  {
    const std::lock_guard lock(mutex_);
    if (!bridgeStop_) co_return false;
    bridgeStop_->Cancel();
    bridgeStop_ = std::nullopt;
    bridge = std::exchange(bridge_, {});
  }
  co_await base::Settled(bridge).Anywhere();
  co_return true;
}

void PresenceTransportRunner::TellCurrent() {
  const auto session = session_.load();
  if (session && session->IsConnected()) return session->ResendCurrent();
  sdk::Forget(heartbeat_->SendAsync(current_()));
}

base::SharedTask<> PresenceTransportRunner::TellAsync(PresenceRef presence) {
  const auto session = session_.load();
  if (session && session->IsConnected()) {
    co_await session->WriteNowAsync(presence).Anywhere();
  } else {
    co_await heartbeat_->SendAsync(presence).Anywhere();
  }
}

}  // namespace server
