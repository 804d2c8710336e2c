/*
 * Picks the host's method for a snapshot or a delta and passes the generation through unchanged.
 * What that call throws is logged and swallowed here, so the caller's read loop goes on with the
 * next message.
 */
#include "server/presence/stream/PresenceFriendsDelivery.h"

#include "server/core/tracking/NakamaLogger.h"

namespace server {

void PresenceFriendsDelivery::Deliver(const PresenceStreamMessage& message, int generation) const {
  try {
    const auto host = IPresenceStreamHost::Existing(host_);
    const bool isWhole = message.Kind == PresenceStreamMessageKind::Snapshot;
    isWhole ? host->OnFriendsSnapshot(message.Friends, generation) : host->OnFriendsDelta(message.Friends, generation);
  } catch (...) {
    NakamaLogger::Presence().Warn("The friends presence consumer threw, the message is dropped: {}",
                                  base::Describe(std::current_exception()));
  }
}

}  // namespace server
