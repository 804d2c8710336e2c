#pragma once
#include <atomic>
#include <memory>

#include "server/presence/FriendsPresenceService.h"
#include "server/presence/IPresenceClient.h"
#include "server/presence/PresenceIncidents.h"

namespace server {

// Whoever keeps the player present, as the stream sees him. From any thread.
class IPresenceStreamHost {
 public:
  virtual ~IPresenceStreamHost() = default;
  virtual PresenceRef CurrentPresence() const = 0;
  virtual std::string InstallationId() const = 0;
  virtual void OnStreamUp() = 0;    // at the first message of each connection
  virtual void OnStreamDown() = 0;  // after each connection that has failed
};

// Keeps a stream to the server open for one sign-in: it carries the player's presence there and that of the friends
// back. A broken one is opened again, after longer and longer pauses. From any thread.
class PresenceStreamSession : public std::enable_shared_from_this<PresenceStreamSession> {
 public:
  PresenceStreamSession(std::shared_ptr<IPresenceClient> client, std::shared_ptr<IPresenceStreamHost> host,
                        std::shared_ptr<FriendsPresenceService> friends)
      : client_(std::move(client)), host_(std::move(host)), friends_(std::move(friends)) {}

  // Once. True when the token has ended it, false when the server wants no stream.
  base::SharedTask<bool> RunAsync(base::CancellationToken token);
  bool IsConnected() const { return current_.load() != nullptr; }
  int Connects() const { return connects_; }  // how often it was opened

  void ResendCurrent();                                        // the presence has changed
  base::SharedTask<bool> WriteNowAsync(PresenceRef presence);  // false when it could not be sent

 private:
  struct Connection;
  using ConnectionRef = std::shared_ptr<Connection>;
  base::SharedTask<> RunConnectionAsync(base::CancellationToken token);
  base::SharedTask<> ServeAsync(ConnectionRef connection);
  base::SharedTask<> ReadAsync(ConnectionRef connection);
  base::SharedTask<> WatchAsync(ConnectionRef connection);
  base::SharedTask<PresenceRef> SendUpdateAsync(ConnectionRef connection, PresenceRef presence);
  base::SharedTask<> ResendAsync(ConnectionRef connection);

  const std::shared_ptr<IPresenceClient> client_;
  const std::shared_ptr<IPresenceStreamHost> host_;
  const std::shared_ptr<FriendsPresenceService> friends_;
  PresenceIncidents incidents_;
  std::atomic<ConnectionRef> current_;  // once the player's presence has been sent on it
  std::atomic<int> connects_ = 0;
  // ---- of the latest connection, for the run alone ----
  double uptime_ = 0;
  PresenceDropReason dropReason_ = PresenceDropReason::Closed;
};

}  // namespace server
