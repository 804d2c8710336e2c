#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct FriendPresenceChange {
  std::string UserId;
  std::optional<FriendPresence> Previous = {};  // empty if Friends did not contain the friend before
  std::optional<FriendPresence> Current = {};   // empty if Friends no longer contains the friend, as after a sign-out
};
using FriendPresenceChanges = std::vector<FriendPresenceChange>;  // sorted by user id

// What the player's friends are doing. Friends is empty until the presence stream (PresenceStreamSession) has sent them
// for the first time. In the service registry while the server client runs. Thread-safe.
class IFriendsPresenceService {
 public:
  virtual ~IFriendsPresenceService() = default;
  virtual FriendPresences Friends() const = 0;
  virtual bool IsLive() const = 0;  // false: the stream is down, and Friends returns the last known state

  // On the main thread. Not raised if only the time of a friend's last activity (LastActiveUnix) changes.
  virtual base::SharedEvent<void(const FriendPresenceChanges& changes)>& FriendsPresenceChanged() = 0;
};

}  // namespace server
