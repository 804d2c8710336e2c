#pragma once
#include <mutex>

#include "server/presence/friends/IFriendsPresenceService.h"

namespace server {

// What is known of the friends, and what each message changes in it. A message carries the generation in which its
// connection began: one from before the latest Clear changes nothing, and gives none. From any thread.
class FriendsPresenceStore {
 public:
  std::optional<FriendPresenceChanges> ApplySnapshot(const FriendPresences& friends, int generation);  // all of them
  std::optional<FriendPresenceChanges> ApplyDelta(const FriendPresences& friends, int generation);     // some of them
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
