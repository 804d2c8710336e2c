#pragma once
#include "server/presence/IPresenceStreamClient.h"
#include "server/presence/IPresenceStreamHost.h"

namespace server {

// Passes the stream's messages about friends to the host. If the host throws, only that message is lost.
class PresenceFriendsDelivery {
 public:
  explicit PresenceFriendsDelivery(std::weak_ptr<IPresenceStreamHost> host) : host_(base::Given(host.lock(), "host")) {}

  // Returns the `generation` for Deliver. Call it when a connection begins: the host ignores messages of connections
  // from earlier generations.
  int CurrentGeneration() const { return IPresenceStreamHost::Existing(host_)->FriendsGeneration(); }
  void Deliver(const PresenceStreamMessage& message, int generation) const;  // takes a snapshot or a delta

 private:
  const std::weak_ptr<IPresenceStreamHost> host_;
};

}  // namespace server
