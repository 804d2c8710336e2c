#pragma once
#include "server/presence/IPresenceStreamClient.h"
#include "server/presence/IPresenceStreamHost.h"

namespace server {

// Hands on what the stream says about friends. Whatever the host throws costs one message, not the stream.
class PresenceFriendsDelivery {
 public:
  explicit PresenceFriendsDelivery(std::weak_ptr<IPresenceStreamHost> host) : host_(base::Given(host.lock(), "host")) {}

  int CurrentGeneration() const { return IPresenceStreamHost::Existing(host_)->FriendsGeneration(); }
  void Deliver(const PresenceStreamMessage& message, int generation) const;  // a snapshot or a delta

 private:
  const std::weak_ptr<IPresenceStreamHost> host_;
};

}  // namespace server
