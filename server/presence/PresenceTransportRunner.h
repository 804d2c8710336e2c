#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>

#include "server/presence/PresenceHeartbeat.h"
#include "server/presence/PresenceStreamSession.h"

namespace server {

// Keeps the player present from a sign-in on: over the stream, by the heartbeat while that is down, and by the
// heartbeat alone when the settings or the server want no stream. From any thread.
class PresenceTransportRunner : public IPresenceStreamHost,
                                public std::enable_shared_from_this<PresenceTransportRunner> {
 public:
  PresenceTransportRunner(std::shared_ptr<IPresenceClient> client, PresenceMode mode,
                          PresenceHeartbeat::Current current, std::shared_ptr<FriendsPresenceService> friends);

  void Begin(std::string installationId) { heartbeat_->Begin(std::move(installationId)); }  // before each run
  base::SharedTask<> RunAsync(base::CancellationToken token);                               // one at a time
  PresenceTransport InUse() const { return inUse_; }

  void TellCurrent();  // it has changed; nobody waits for it
  base::SharedTask<> TellAsync(PresenceRef presence);
  base::SharedTask<> PingAsync(PresenceRef presence, base::CancellationToken token) {
    return heartbeat_->SendAsync(std::move(presence), std::move(token));
  }

  PresenceRef CurrentPresence() const override { return current_(); }
  std::string InstallationId() const override { return heartbeat_->InstallationId(); }
  void OnStreamUp() override;
  void OnStreamDown() override;

 private:
  void ReportReady(PresenceTransport transport);
  base::SharedTask<bool> EndBridgeAsync();  // whether there was one
  base::SharedTask<> HandOverToStreamAsync();

  const std::shared_ptr<IPresenceClient> client_;
  const PresenceMode mode_;
  const PresenceHeartbeat::Current current_;
  const std::shared_ptr<FriendsPresenceService> friends_;
  const std::shared_ptr<PresenceHeartbeat> heartbeat_;
  std::atomic<PresenceTransport> inUse_ = PresenceTransport::None;
  std::atomic<std::shared_ptr<PresenceStreamSession>> session_;  // while it runs
  std::atomic<bool> isReady_ = false;
  double begunAt_ = 0;

  std::mutex mutex_;  // guards the heartbeat that bridges an outage
  std::optional<base::CancellationSource> bridgeStop_;
  base::SharedTask<> bridge_;
};

}  // namespace server
