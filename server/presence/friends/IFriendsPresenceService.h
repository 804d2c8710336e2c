#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "server/presence/PlayerPresence.h"

namespace server {

struct FriendPresenceChange {
  std::string UserId;
  std::optional<FriendPresence> Previous = {};  // none for a new friend
  std::optional<FriendPresence> Current = {};   // none for one who is gone
};
using FriendPresenceChanges = std::vector<FriendPresenceChange>;  // sorted by user id

// What the player's friends are doing, as the presence stream tells it; with heartbeats alone nobody knows. Found in
// the service registry while the package runs. From any thread.
class IFriendsPresenceService {
 public:
  virtual ~IFriendsPresenceService() = default;
  virtual FriendPresences Friends() const = 0;
  virtual bool IsLive() const = 0;  // else this is what was known before the stream went down

  // On the main thread, and not for a mere sign of life.
  virtual base::SharedEvent<void(const FriendPresenceChanges& changes)>& FriendsPresenceChanged() = 0;
};

}  // namespace server
