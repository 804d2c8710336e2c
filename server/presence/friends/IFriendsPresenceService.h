#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct FriendPresenceChange {
  std::string UserId;
  std::optional<FriendPresence> Previous = {};  // empty for a new friend
  std::optional<FriendPresence> Current = {};   // empty for a removed friend
};
using FriendPresenceChanges = std::vector<FriendPresenceChange>;  // sorted by user id

// What the player's friends are doing. The server sends this only over the presence stream (PresenceStreamSession):
// without a stream, no friends are known. In the service registry while the server client runs. Thread-safe.
class IFriendsPresenceService {
 public:
  virtual ~IFriendsPresenceService() = default;
  virtual FriendPresences Friends() const = 0;
  virtual bool IsLive() const = 0;  // false: the stream is down, and Friends returns the last known state

  // On the main thread. Not raised if only the last activity changes.
  virtual base::SharedEvent<void(const FriendPresenceChanges& changes)>& FriendsPresenceChanged() = 0;
};

}  // namespace server
