#pragma once
#include <mutex>

#include "server/presence/friends/IFriendsPresenceService.h"

namespace server {

// The friends' presence, and what each message changes in it. Messages carry the generation in which their connection
// began; messages from before the latest Clear are ignored, with an empty result. Thread-safe.
class FriendsPresenceStore {
 public:
  // ApplySnapshot gets all friends, ApplyDelta only those that have changed.
  std::optional<FriendPresenceChanges> ApplySnapshot(const FriendPresences& friends, int generation);
  std::optional<FriendPresenceChanges> ApplyDelta(const FriendPresences& friends, int generation);
  FriendPresenceChanges Clear();

  FriendPresences Current() const;
  bool IsLive() const;
  void MarkStale();  // not live until the next snapshot
  int Generation() const;
  bool IsStale(int generation) const { return generation != Generation(); }

 private:
  FriendPresenceChanges Publish(FriendPresences next);
  mutable std::mutex mutex_;
  FriendPresences current_;
  bool isLive_ = false;
  int generation_ = 0;
};

}  // namespace server
