#pragma once
#include <mutex>

#include "server/presence/friends/IFriendsPresenceService.h"

namespace server {

// Stores the friends' presence, and finds what each message changes. A message carries the generation in which its
// connection began. If that is older than the latest Clear, the message is ignored and the result is empty.
// Thread-safe.
class FriendsPresenceStore {
 public:
  // `friends`: all friends.
  std::optional<FriendPresenceChanges> ApplySnapshot(const FriendPresences& friends, int generation);
  // `friends`: only those that have changed.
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
