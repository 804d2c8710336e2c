#pragma once
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "server/presence/IPresenceClient.h"

namespace server {

struct FriendPresenceChange {
  std::string UserId;
  std::optional<FriendPresence> Previous = {};  // none for a new friend
  std::optional<FriendPresence> Current = {};   // none for one who is gone
};

// What the player's friends are doing, as the presence stream tells it; with heartbeats alone nobody knows. Found in
// the service registry while presence is switched on. From any thread.
class FriendsPresenceService : public std::enable_shared_from_this<FriendsPresenceService> {
 public:
  FriendPresences Friends() const;
  bool IsLive() const;  // else this is what was known before the stream went down

  // Sorted by user id. On the main thread, and not for a mere sign of life.
  base::SharedEvent<void(const std::vector<FriendPresenceChange>& changes)> FriendsPresenceChanged{
      "FriendsPresenceChanged"};

  // ---- for the presence service ----
  // Messages carry the generation in which their connection began; those from before a reset do not count.
  int Generation() const;
  void OnMessage(const PresenceStreamMessage& message, int generation);  // a snapshot or a delta
  void MarkStale();
  void Reset();  // another player, or nobody

 private:
  void Replace(FriendPresences next, std::unique_lock<std::mutex> lock);
  mutable std::mutex mutex_;
  FriendPresences friends_;
  bool isLive_ = false;
  int generation_ = 0;
};

}  // namespace server
